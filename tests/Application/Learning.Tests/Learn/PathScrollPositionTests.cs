/*
 * Scrolls the path, opens a module and goes back, in portrait and in landscape, to check that the
 * path returns to where it was.
 */
namespace Learning.Tests;

public sealed class PathScrollPositionTests : ApplicationTest
{
    [Theory]
    [InlineData(412, 892)]
    [InlineData(892, 412)]
    public void ReturningFromAModuleRestoresTheScrollPosition(int width, int height)
    {
        Host.Resize(width, height);
        Open("learn/");
        Host.WaitFor("LearnCard_Module");
        // One view serves both pages: the module must open at its top, and going back must restore
        // 700.
        var view = Host.Find("Learn").GetAllBelow<ScrollView>().First(static view => view.Vertical);
        view.Content.Position = new(0, 700);
        Host.Step(5);
        RouterSingleton.PushUrl("learn/module_1_2.json?day=2&collection=module_1_2");
        Host.WaitFor("LearnCard");
        Assert.Equal(0, view.Content.Position.Y, 0.5);
        RouterSingleton.GoBack();
        Host.WaitFor("LearnCard_Module");
        Assert.Equal(700, view.Content.Position.Y, 0.5);
    }
}
