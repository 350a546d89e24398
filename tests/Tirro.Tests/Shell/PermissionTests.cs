/*
 * Tests the microphone prompt on its own and the notification switch in the running application.
 * The first test holds each consent question open as a promise and resolves it by hand, so it can
 * look at the prompt before and after an answer. The second clicks the switch in the settings and
 * compares it with the cloud's permission state.
 */
using Modules.Init;
using Orvo.Core.Utility;
using Orvo.UI;
using Orvo.UI.Visual;
using Ostra.Cloud.Firebase;
using Tirro.Shell;

namespace Tirro.Tests.Shell;

public sealed class PermissionTests : ApplicationTest
{
    [Fact]
    public void WhoeverRefusesTheMicrophoneIsRemindedUntilItIsAllowed()
    {
        List<Promise<bool>> questions = [];
        Host.Stage.MicrophoneConsent.Question = () =>
        {
            questions.Add(new());
            return questions[^1];
        };
        var heard = "";
        SceneObject prompt = new("Prompt", active: false);
        MicrophonePermissionChecker checker = new()
        {
            Prompt = prompt, OnMicPermissionGranted = { () => heard += "yes " }, OnMicPermissionDenied = { () => heard += "no " },
        };
        Show(prompt, new SceneObject("Checker") { checker });
        Host.Step();
        // While the question is open nobody is told anything and the prompt stays hidden.
        Assert.Equal(("", false), (heard, prompt.Active));
        questions[0].Resolve(false);
        Assert.Equal(("no ", true), (heard, prompt.Active));
        Host.Pause();
        Host.Resume();
        Host.Step();
        // Coming back reports the refusal again without putting a second question.
        Assert.Equal(("no no ", 1), (heard, questions.Count));
        // Pressing the prompt's button asks anew, which creates questions[1].
        checker.OnOpenPlatformPressed();
        questions[1].Resolve(true);
        Assert.Equal(("no no yes ", false), (heard, prompt.Active));
    }

    [Fact]
    public void TheSwitchForMessagesIsWhatTheCloudGoesBy()
    {
        Open();
        RouterSingleton.PushUrl("settings/");
        Host.StepUntil(() => Host.Stage.Scenes.Find("Notifications") is not null);
        Host.Step(40);
        var state = ServiceManager.Get<FirebaseNotificationService>().Value.PermissionManager;
        var toggle = Host.Find("Notifications").GetBelow<ToggleButton>()!;
        Assert.Equal((true, PermissionState.Granted), (toggle.State, state.Value));
        // Starts from granted, so the first click denies and the second grants again.
        foreach (var expected in new[] { PermissionState.Denied, PermissionState.Granted })
        {
            Host.Click(toggle.Rect.WorldMiddle);
            Host.Step(30);
            Assert.Equal((expected == PermissionState.Granted, expected), (toggle.State, state.Value));
        }
    }
}
