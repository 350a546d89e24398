/*
 * Checks that a learner's progress reaches the stored profile although writes fail for a while.
 * The usual path is to open the application, make writes fail with FillDisk, change the core model
 * or report an activity, and step frames until a popup shows the failure. Setting
 * Cloud.Interceptor back to null lets writes through again, and the profile is then read back from
 * the database. FillDisk has to come before the change under test, or its write could succeed.
 */
using Backend;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tests;

public sealed class UnsavedProgressTests : ApplicationTest
{
    private const string ContinueButton = "Play on";
    private const string Streak = "model/daily_challenge/streak_count";

    /// <summary>
    /// Needs a signed-in user, so call Open or sign in before reading it.
    /// </summary>
    private DatabaseReference Profile =>
        Cloud.Database.Root.Child($"v1/users/{Cloud.Accounts.CurrentUser!.Uid}/apps/tirro");

    /// <summary>Reads from the stored profile, also after the last frame.</summary>
    private object? Stored(string path) => Profile.Child(path).GetValueAsync().Result.Value;

    private string[] StoredActivities =>
    [
        .. Profile.Child("model/progression").GetValueAsync().Result.Children
            .Select(static done => $"{done.Child("id").Value}"),
    ];

    private static void SetStreak(int days) => CoreModelLocator.CoreModel.Swap(model =>
        model with { DailyChallengeData = model.DailyChallengeData with { StreakCount = days } });

    /// <summary>
    /// Fails calls whose name starts with "write" and returns null for others, so reading the
    /// profile still works. It stays in force until a test clears the interceptor.
    /// </summary>
    private void FillDisk() => Cloud.Interceptor =
        static call => call.StartsWith("write", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Unknown, "The disk is full.")) : null;

    [Fact]
    public void SavesProgressOnceTheDiskHasRoom()
    {
        Open();
        FillDisk();
        SetStreak(3);
        Host.StepUntil(() => PopupManager.Instance!.IsPopupOpen);
        Host.Step(60);
        Host.Click(ContinueButton);
        // Changes the value while the failed 3 is still unsaved; the later one, 4, must be what
        // ends up stored.
        SetStreak(4);
        Host.Step(5 * 60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Cloud.Interceptor = null;
        // Equals compares boxed values, so the literal must be a long: an int 4 wouldn't equal a
        // stored 4L.
        Host.StepUntil(() => Equals(Stored(Streak), 4L));
    }

    [Fact]
    public void RetriesOtherWritesWithoutANetwork()
    {
        Open();
        Cloud.SimulatesOffline = true;
        Host.StepUntil(() => !Cloud.IsConnected);
        // This change is made offline but before the disk is full, so it waits for the network
        // while the streak's write fails.
        CoreModelLocator.CoreModel.Swap(static model => model with { ProfileData = new() { IsLeftHanded = true } });
        Host.Step(5);
        FillDisk();
        SetStreak(3);
        Host.StepUntil(() => PopupManager.Instance!.IsPopupOpen);
        // The next attempt fails, too.
        Host.Step(2 * 60);
        Cloud.Interceptor = null;
        // The popup must close while the device is still offline, so a retry can't depend on the
        // connection.
        Host.StepUntil(() => !PopupManager.Instance!.IsPopupOpen);
        Cloud.SimulatesOffline = false;
        Host.StepUntil(() => Equals(Stored(Streak), 3L));
    }

    [Fact]
    public void SavesSeveralFailedWrites()
    {
        Open();
        Do("video/");
        Host.StepUntil(() => StoredActivities is ["video/"]);
        FillDisk();
        Do("tune/");
        Do("jam/");
        Host.StepUntil(() => PopupManager.Instance!.IsPopupOpen);
        Cloud.Interceptor = null;
        Host.StepUntil(() => StoredActivities.Contains("jam/"));
        // Comparing the whole list also catches a lost "tune/", a wrong order or an activity saved
        // twice by a retry.
        Assert.Equal(["video/", "tune/", "jam/"], StoredActivities);

        void Do(string id) => Progression.Progress(new() { id = id, Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
    }

    [Fact]
    public void SavesFailedAndLastWritesWhenTheProgramEnds()
    {
        Open();
        FillDisk();
        CoreModelLocator.CoreModel.Swap(static model => model with { ProfileData = new() { IsLeftHanded = true } });
        Host.StepUntil(() => PopupManager.Instance!.IsPopupOpen);
        Cloud.Interceptor = null;
        // No frame is stepped from here on, so both the failed write and the one from LastWriter
        // must be finished by disposing the stage.
        Host.Stage.Scenes.Active.Add(new SceneObject("Page") { new LastWriter() });
        Host.Stage.Dispose();
        Assert.Equal((5L, true), (Stored(Streak), Stored("model/left_handedness")));
    }

    [Fact]
    public void AFailedClaimDoesNotReportAnotherDevice()
    {
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        Wait(Profile.Child("owner").SetRawJsonValueAsync(
            """{"deviceName":"Test","timestamp":"2030-05-14T10:00:00.0000000Z","owner":"yesterday"}"""));
        // Comes after the owner record is stored, since that write would fail too, and before
        // Open, so that the claim made at the start fails.
        FillDisk();
        Open();
        Assert.True(CoreModelLocator.CoreModel.Value.ProfileLoaded);
    }

    private sealed class LastWriter : Component
    {
        protected override void DisableStep() => SetStreak(5);
    }
}
