using Backend;
using Tirro.Accounts;
using Tirro.Model;

namespace Pages.Tests;

/// <summary>Tests with an account.</summary>
public abstract class AccountPageTest : ApplicationTest
{
    protected const string Address = "noa@example.org";
    protected const string Password = "four strings";

    protected CloudUser User => Cloud.Accounts.CurrentUser!;

    protected static int Streak => CoreModelLocator.CoreModel.Value.DailyChallengeData.StreakCount;

    protected static TirroModel WithStreak(TirroModel model) =>
        model with { DailyChallengeData = model.DailyChallengeData with { StreakCount = 7 } };

    /// <summary>Presses Enter, and waits for the result.</summary>
    protected void Submit()
    {
        Host.PressKey(Key.Enter);
        Host.Step();
        Host.StepUntil(static () => !AuthenticationController.Instance.Value.Pending);
        Host.Step(40);
    }

    protected void Click(string name)
    {
        Host.StepUntil(() => Host.Stage.Scenes.Find(name) is { ActiveInTree: true });
        Host.Step(40);
        Host.Click(name);
        Host.Step(40);
    }

    protected void WaitForText(string text) => Host.StepUntil(() => IsShown(text));

    /// <summary>Whether the page is open to which the link in a mail leads.</summary>
    protected static bool IsOnDetailsPage() =>
        RouterSingleton.CurrentUrl.StartsWith("account/details?", StringComparison.Ordinal);

    protected bool IsShown(string text) =>
        Host.Stage.Scenes.FindAll<TextLabel>().Any(label => label.Object.ActiveInTree && label.Text == text);

    protected void SignUp()
    {
        Open("account/signupEmail", WithStreak);
        var uid = User.Uid;
        // The first field has the focus, and Enter moves to the next empty one.
        Host.Type(Address);
        Host.PressKey(Key.Enter);
        Host.Type(Password);
        Submit();
        Assert.Equal(uid, User.Uid);
    }
}
