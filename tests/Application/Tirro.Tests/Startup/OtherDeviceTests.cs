using Backend;
using Tirro.Model;

namespace Tirro.Tests;

public sealed class OtherDeviceTests : ApplicationTest
{
    private const string Renew = "Play here instead";

    private static int Streak => CoreModelLocator.CoreModel.Value.DailyChallengeData.StreakCount;

    private void PlayElsewhere()
    {
        var owner = Cloud.Database.Root.Child($"v1/users/{Cloud.Accounts.CurrentUser!.Uid}/apps/tirro/owner");
        // Whoever has claimed it later is heard, also while an own claim is on its way.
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
    public void TheProgressStaysWithWhoeverPlaysLast()
    {
        Open();
        CoreModelLocator.CoreModel.Swap(static model =>
            model with { DailyChallengeData = model.DailyChallengeData with { StreakCount = 7 } });
        Host.Step(2);
        PlayElsewhere();
        Assert.Equal((0, true), (Streak, PopupManager.Instance!.IsPopupOpen));
        // Nothing would be saved of what the learner does now.
        Host.Key(Key.Escape);
        Host.Step(60);
        Host.Click(Renew);
        Host.StepUntil(() => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
        Assert.Equal((7, false), (Streak, PopupManager.Instance!.IsPopupOpen));
    }

    [Fact]
    public void WhoeverIsTooSlowToTakeOverIsStillTold()
    {
        Open();
        PlayElsewhere();
        Cloud.Interference = static call => call.StartsWith("read", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        Host.Click(Renew);
        Host.WaitFor("Try again");
        PlayElsewhere();
        Cloud.Interference = null;
        Host.Step(5 * 60);
        Assert.False(CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Click(Renew);
        Host.StepUntil(() => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }
}
