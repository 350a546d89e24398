/*
 * Checks that the microphone, notification and email controls agree with the user's answers and
 * with the stored state. Each test opens the application, answers popups or clicks switches
 * through the host, and steps frames until the change has arrived. The microphone tests go through
 * a refusal and a later consent, while the switch tests compare the visible toggle with the
 * permission service or the cloud.
 */
using Backend;
using Modules.CloudWorkflows;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Utility;
using Orvo.UI.Visual;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.Settings;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class PermissionTests : ApplicationTest
{
    [Fact]
    public void ShowsAPromptUntilTheMicrophoneIsAllowed()
    {
        Open();
        // Collects the callbacks in order, so "no no yes " stands for two refusals followed by a
        // consent.
        var events = "";
        SceneObject prompt = new("Prompt", active: false);
        MicrophonePermissionChecker checker = new()
        {
            Prompt = prompt,
            OnMicPermissionGranted = { () => events += "yes " }, OnMicPermissionDenied = { () => events += "no " },
        };
        Show(prompt, new SceneObject("Checker") { checker });
        Host.WaitFor("Not now");
        // While the question is open, no callback has run and the prompt stays hidden.
        Assert.Equal(("", false), (events, prompt.Active));
        Host.Click("Not now");
        Assert.Equal(("no ", true), (events, prompt.Active));
        Host.StepUntil(static () => !PopupManager.Instance!.IsPopupOpen);
        // Returning to the application checks the permission again and reports a second "no ", but
        // must not open the popup by itself. Only the prompt's button asks again.
        Host.Pause();
        Host.Resume();
        Host.Step();
        Assert.Equal(("no no ", false), (events, PopupManager.Instance!.IsPopupOpen));
        checker.OnOpenPlatformPressed();
        Host.WaitFor("Continue");
        Host.Click("Continue");
        Assert.Equal(("no no yes ", false), (events, prompt.Active));
    }

    /// <summary>The page asks automatically with the first song, and later after a tap on the microphone's
    /// status.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASongAsksOnceAboutMicrophoneAndHeadphones(bool isSecondThought)
    {
        Open();
        // Answer takes whichever popup is open for the one it expects, so the tutorial is marked
        // as shown before the page opens.
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        RouterSingleton.PushUrl("karaoke/101/player/");
        if (isSecondThought)
        {
            Answer("Not now");
            // After a refusal, a click on the status repeats the question, and both cases then end
            // with the same answer.
            Host.Click("Microphone");
        }

        Answer("Continue with headphones");
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Assert.Contains(Host.Find("Microphone").GetAllBelow<TextLabel>(), static label => label.Text == "Hearing you");

        void Answer(string button)
        {
            Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
            Host.Step(40);
            Host.Click(button);
            // Waiting until the popup has closed keeps a following Answer from taking it for the
            // next one.
            Host.StepUntil(static () => !PopupManager.Instance!.IsPopupOpen);
            Host.Step(40);
        }
    }

    [Fact]
    public void TheNotificationSwitchSetsThePermission()
    {
        Open();
        RouterSingleton.PushUrl("settings/");
        Host.WaitFor("Notifications");
        Host.Step(40);
        var state = ServiceManager.Get<FirebaseNotificationService>().Value.PermissionManager;
        var toggle = Host.Find("Notifications").GetBelow<ToggleButton>()!;
        Assert.Equal((true, PermissionState.Granted), (toggle.State, state.Value));
        // The switch starts as granted, so the first click must deny and the second must grant
        // again.
        foreach (var expected in new[] { PermissionState.Denied, PermissionState.Granted })
        {
            Host.Click(toggle.Rect.WorldMiddle);
            Host.Step(30);
            Assert.Equal((expected == PermissionState.Granted, expected), (toggle.State, state.Value));
        }
    }

    [Fact]
    public void TheEmailSwitchFollowsTheAccount()
    {
        Open("settings/");
        var accounts = Wait(ServiceManager.Get<IAuthenticationService>().GetTask());
        var user = Wait(accounts.LinkCredentials(new TestCredentials()).GetTask());
        Host.Step(30);
        // The switch is hidden if messages can't be received.
        Assert.False(Host.Find("Notifications").Parent!.Find("News by email")!.Active);
        // The switch on the settings page is hidden here, so a separate one is built and shown for
        // the clicks.
        var news = ReminderCard.BuildNewsSwitch();
        Show(news);
        Host.Step(30);
        var toggle = news.GetBelow<ToggleButton>()!;
        var stored = Cloud.Workflows.Root.Child($"tirro/attributes/{user!.Uid}/email");
        Host.Click(toggle.Rect.WorldMiddle);
        Host.WaitUntil(() => Wait(stored.GetValueAsync()).Value is "ann@example.org");
        Host.Step(30);
        Assert.True(toggle.State);
        // Deleting the value in the cloud must also turn the switch off and clear the local
        // attribute, without a click.
        Wait(stored.SetValueAsync(null));
        Host.WaitUntil(() => !toggle.State);
        Assert.Null(Wait(ServiceManager.Get<IMutableObservable<UserAttributes>>().GetTask()).Value.email);
    }

    private sealed class TestCredentials : IUsernamePasswordCredentials
    {
        /// <summary>
        /// The test expects this same address under the user's attributes once the switch is on.
        /// </summary>
        public string Username => "ann@example.org";

        public string Password => "four strings";

        public EmailCredential GetFirebaseLoginCredential() => new(Username, Password);
    }
}
