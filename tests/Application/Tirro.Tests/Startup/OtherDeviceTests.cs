/*
 * Checks what happens when another device claims the learner's profile while the program is open.
 * PlayElsewhere writes a foreign owner into the database and waits until this device has unloaded
 * its profile. The tests then click the button named by Renew to take the profile back, and look
 * at the model, the open popup and the toasts. The profile has to be open first, because the
 * owner's path needs a signed-in user.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;
using Tirro.Model;

namespace Tirro.Tests;

public sealed class OtherDeviceTests : ApplicationTest
{
    private const string Renew = "Go on here";

    private static int Streak => CoreModelLocator.CoreModel.Value.DailyChallengeData.StreakCount;

    /// <summary>
    /// Returns once the profile is unloaded and a second's worth of frames has given the popup time
    /// to open. If the profile is already unloaded, as after a failed takeover, the wait for it
    /// ends at once.
    /// </summary>
    private void PlayElsewhere()
    {
        var owner = Cloud.Database.Root.Child($"v1/users/{Cloud.Accounts.CurrentUser!.Uid}/apps/tirro/owner");
        // A later claim is noticed even while the own one is being written.
        Wait(owner.SetRawJsonValueAsync($$"""
            {
              "deviceName": "Sofa", "deviceModel": "Tablet", "owner": "other",
              "timestamp": "{{Host.Time.GetUtcNow().UtcDateTime:O}}"
            }
            """));
        Host.StepUntil(() => !CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
    }

    [Fact]
    public void TakingOverFromAnotherDeviceRestoresTheProgress()
    {
        Open();
        CoreModelLocator.CoreModel.Swap(static model =>
            model with { DailyChallengeData = model.DailyChallengeData with { StreakCount = 7 } });
        Host.Step(2);
        PlayElsewhere();
        Assert.Equal((0, true), (Streak, PopupManager.Instance!.IsPopupOpen));
        // Progress would no longer be saved on this device.
        Host.PressKey(Key.Escape);
        // Escape must not close the popup: the next click still has to find its button.
        Host.Step(60);
        Host.Click(Renew);
        Host.StepUntil(() => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
        Assert.Equal((7, false), (Streak, PopupManager.Instance!.IsPopupOpen));
    }

    [Fact]
    public void ReportsTheOtherDeviceAfterAFailedTakeover()
    {
        Open();
        PlayElsewhere();
        // Calls that start with "read" fail, and null lets the others through, so the takeover
        // breaks while it loads the profile.
        Cloud.Interceptor = static call => call.StartsWith("read", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        Host.Click(Renew);
        Host.WaitFor("Try again");
        PlayElsewhere();
        Cloud.Interceptor = null;
        Host.Step(5 * 60);
        // The network works again, but the newer foreign claim must win over a retry, so nothing
        // loads until the learner clicks.
        Assert.False(CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Click(Renew);
        Host.StepUntil(() => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>Otherwise a question on one device could be answered on the other.</summary>
    [Fact]
    public void WorkflowsRunOnlyOnTheActiveDevice()
    {
        Open();
        Wait(Cloud.Workflows.Root.Child("tov/v1/flows/greet").PublishAsync(JsonNode.Parse("""
            {
              "deploy": { "public": true }, "namespace": "Orvo.Workflow.V1",
              "workflow": { "greet": { "type": "Toast", "trigger": "greet", "message": "From the workflow" } }
            }
            """)));
        Host.WaitUntil(
            static () => ServiceManager.GetInstance<WorkflowVirtualMachine>()?.Library.ProgramOf("greet") is not null);
        PlayElsewhere();
        Analytics.Track("greet");
        var effects = Cloud.Workflows.Root.Child($"tirro/users/{Cloud.Accounts.CurrentUser!.Uid}/mutable/effects");
        Wait(effects.Child("e1").SetRawJsonValueAsync(
            """{ "type": "Toast", "environment": { "message": "From the server" } }"""));
        Host.Step(180);
        Assert.False(IsShown("From the workflow") || IsShown("From the server"));
        // The server's effect was left waiting and appears after the takeover without being sent
        // again, whereas the workflow is triggered once more.
        Host.Click(Renew);
        Host.StepUntil(() => IsShown("From the server"));
        Analytics.Track("greet");
        Host.StepUntil(() => IsShown("From the workflow"));
    }

    private bool IsShown(string text) => Host.Stage.Scenes.FindAll<TextLabel>().Exists(t => t.Text == text);
}
