using Tirro.Learning;

namespace Learning.Tests;

public sealed class EndScreenTests : ApplicationTest
{
    [Theory]
    [InlineData("Continue", "home/")]
    [InlineData("Play it again", "settings/")]
    public void AnActivityIsDoneHoweverItsLastPopupIsClosed(string answer, string place)
    {
        Open("settings/");
        List<string> told = [];
        StreakManager.ShowEndScreenPopup(
            new() { Title = "Chord practice", Description = "Play C chord 4 times", Icon = "chord-grid" },
            "practice/chord/", told.Add, told.Add).LogErrors();
        Host.Step(60);
        // The program may be closed here.
        Assert.Equal(["practice/chord/"], told);
        Host.Click(answer);
        Host.Step(90);
        Assert.Equal(answer == "Continue" ? ["practice/chord/"] : ["practice/chord/", "resume"], told);
        Assert.Equal(place, RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void ItGoesWithItsPageAndLeadsNobodyAwayFromTheNext()
    {
        Open("settings/");
        List<string> told = [];
        StreakManager.ShowEndScreenPopup(new(), "practice/chord/", told.Add).LogErrors();
        Host.Step(60);
        RouterSingleton.PushUrl("streak/");
        Host.Step(90);
        Assert.Equal(["practice/chord/"], told);
        Assert.Equal((false, "streak/"), (PopupManager.Instance!.IsPopupOpen, RouterSingleton.CurrentUrl));
    }
}
