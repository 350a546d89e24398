/*
 * Opens the popup at the end of an activity and collects in a list the addresses that its
 * callbacks receive. The result must arrive while the popup is still open, exactly once, and both
 * an answer and a page change must close the popup.
 */
using Tirro.Streak;

namespace Learning.Tests;

public sealed class EndScreenTests : ApplicationTest
{
    [Theory]
    [InlineData("Continue", "home/")]
    [InlineData("Play it again", "settings/")]
    public void AnActivityIsRecordedHoweverItsEndScreenIsClosed(string answer, string address)
    {
        Open("settings/");
        List<string> calls = [];
        StreakManager.ShowEndScreenPopup(
            new() { Title = "Chord practice", Description = "Play C chord 4 times", Icon = "chord-grid" },
            "practice/chord/", calls.Add, calls.Add).LogErrors();
        Host.Step(60);
        // The result must be saved even if the program is closed here.
        Assert.Equal(["practice/chord/"], calls);
        Host.Click(answer);
        Host.Step(90);
        // "Play it again" adds "resume" and stays on settings/, while "Continue" adds nothing and
        // leads to home/, so the saved result is not reported twice.
        Assert.Equal(answer == "Continue" ? ["practice/chord/"] : ["practice/chord/", "resume"], calls);
        Assert.Equal(address, RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void LeavingThePageClosesTheEndScreen()
    {
        Open("settings/");
        List<string> calls = [];
        StreakManager.ShowEndScreenPopup(new(), "practice/chord/", calls.Add).LogErrors();
        Host.Step(60);
        RouterSingleton.PushUrl("streak/");
        Host.Step(90);
        Assert.Equal(["practice/chord/"], calls);
        Assert.Equal((false, "streak/"), (PopupManager.Instance!.IsPopupOpen, RouterSingleton.CurrentUrl));
    }
}
