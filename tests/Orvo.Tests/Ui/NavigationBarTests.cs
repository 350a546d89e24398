/*
 * Takes one navigation bar through a series of page configurations and checks its title, icons and
 * opacity. The bar's animator fades the panel, whose group supplies the opacity read by Alpha.
 * Later assertions build on the state left by earlier calls.
 */
using Orvo.UI.Visual;

namespace Orvo.Tests.Ui;

public sealed class NavigationBarTests : StageTest
{
    [Fact]
    public void ShowsTheTitleAndIconsOfEachPage()
    {
        SceneObject left = new("Left"), right = new("Right");
        TextLabel title = new();
        SceneObject panel = new("Panel") { At(0, 0, 412, 60), new Group() };
        panel.Add(new AssetAnimationConfiguration
        {
            Asset = panel, Props = [new(PropertyType.Opacity) { AppearDuration = 0.1f, DisappearDuration = 0.1f }],
        });
        SimpleAnimator animator = new() { AssetAnimationContainers = [panel] };
        NavigationBar bar = new() { LeftButton = left, RightButton = right, Title = title, Animator = animator };
        Show(new SceneObject("Bar") { bar, animator, left, right, new SceneObject("Title") { title }, panel });
        float Alpha() => panel.Get<Group>()!.Alpha;

        bar.DisplayViewConfig(new() { Title = "Songs", LeftIcon = static () => new("Back") }, animated: false);
        Assert.Equal(("Songs", true, false, 1f), (bar.TitleText, left.Active, right.Active, Alpha()));
        bar.DisplayViewConfig(new() { Title = "Play", HideNavigationBarOnAppear = true }, animated: true);
        // Follows in the same frame as the call before it. The latest title and icons must win,
        // yet the bar remains hidden as Play requested, until Reveal is called.
        bar.DisplayViewConfig(new() { Title = "Next", RightIcon = static () => new("More") }, animated: true);
        Host.Step(20);
        Assert.Equal(("Next", false, true, 0f), (bar.TitleText, left.Active, right.Active, Alpha()));
        bar.Reveal();
        Host.Step(20);
        Assert.Equal(1, Alpha());
        bar.DisplayViewConfig(new() { Title = "Last" }, animated: true);
        // An animated change keeps the old title at first; the new one is in place once the frames
        // below have run.
        Assert.Equal("Next", bar.TitleText);
        Host.Step(20);
        Assert.Equal(("Last", 1f), (bar.TitleText, Alpha()));
    }
}
