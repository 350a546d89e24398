/*
 * Checks which account a launch ends up with, who owns the session, and how messages, reminders
 * and analytics events travel through the simulated cloud. Launching the same device again stands
 * for a restart, while clearing the preferences removes the identity stored on it. Tests get
 * services from ServiceManager after the launch and wait for their observables. The analytics test
 * builds its object directly on the device's recorder and needs no launch.
 */
using Modules.Init;
using Modules.Scheduler;
using Ostra.Cloud.Firebase;

namespace Tirro.Tests;

public sealed class SignInTests : LaunchedDevicesTest
{
    private sealed record Reminder(string Title) : ISchedulerTask
    {
        public IReadOnlyDictionary<string, object?> Properties => new Dictionary<string, object?> { ["title"] = Title };
    }

    [Fact]
    public void KeepsTheAccountAfterARestartOrLostSession()
    {
        var cloud = AddDevice("a");
        var first = Launch(cloud);
        Assert.False(string.IsNullOrEmpty(first?.Uid));
        Assert.Equal(first.Uid, Launch(cloud)?.Uid);
        Wait(cloud.Accounts.SignOutAsync());
        // The cloud session is gone, but the identity kept in the preferences is enough to get
        // back into the same account.
        Assert.Equal(first.Uid, Launch(cloud)?.Uid);
        // The uid must not appear in the log, even after several launches.
        Assert.DoesNotContain(Host.Log, l => l.Text.Contains(first.Uid!));
    }

    [Fact]
    public void AUidAloneDoesNotSignIn()
    {
        var uid = Launch(AddDevice("a"))!.Uid;
        // Clears the stored identity, so the second device knows nothing but the uid.
        Host.Stage.Preferences.DeleteAll();
        var thief = AddDevice("b");
        Launch(thief);
        var attempt = Wait(ServiceManager.Get<IAuthenticationService>()).Authenticate(uid, true);
        Host.WaitUntil(() => !attempt.IsPending);
        Assert.True(attempt.IsRejected);
        Assert.NotEqual(uid, thief.Accounts.CurrentUser?.Uid);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void CreatesANewAccountAfterALogoutOrDeletion(bool isDeleted)
    {
        var cloud = AddDevice("a");
        var first = Launch(cloud);
        // An anonymous account would be restored after a lost session, as the first test shows.
        // The logout case therefore links an email address first; a deleted account needs no such
        // step.
        if (!isDeleted)
            Wait(cloud.Accounts.LinkAsync(new("ann@example.org", "four strings")));
        Wait(isDeleted ? cloud.Accounts.DeleteAsync() : cloud.Accounts.SignOutAsync());
        var second = Launch(cloud);
        Assert.NotNull(second);
        Assert.NotEqual(first?.Uid, second.Uid);
    }

    [Fact]
    public void CreatesANewAccountIfTheStoredIdentityIsDamaged()
    {
        var cloud = AddDevice("a");
        var first = Launch(cloud);
        Wait(cloud.Accounts.SignOutAsync());
        // The session is already signed out, so the launch depends on this entry. Since "x" cannot
        // be read as an identity, a new account has to be created instead of failing.
        Host.Stage.Preferences.Set(
            "orvo.core.persistence.secure_cloud_persistent_value.orvo.remoting.user_identity_connector.user_identity",
            "x");
        var second = Launch(cloud);
        Assert.False(string.IsNullOrEmpty(second?.Uid));
        Assert.NotEqual(first?.Uid, second.Uid);
    }

    [Fact]
    public void TheLatestClaimOwnsTheSession()
    {
        Launch(AddDevice("a"));
        var session = Wait(ServiceManager.Get<IExclusiveSession>());
        Host.WaitUntil(() => session.Value.IsOwner);
        var owner = Wait(ServiceManager.Get<FirebaseUserProfile>()).Value!.Child("owner");
        var claim = owner.SetRawJsonValueAsync("""{"deviceName":"Tablet","owner":"other"}""");
        Host.WaitUntil(() => claim.IsCompleted && !session.Value.IsOwner);
        Assert.Equal("Tablet", session.Value.Session.deviceName);
        session.Renew();
        // Renew makes the session the owner at once. The claim reaches the database later, so that
        // is waited for separately.
        Assert.True(session.Value.IsOwner);
        Host.WaitUntil(() => Wait(owner.GetValueAsync()).Child("deviceName").Value is "Test");
    }

    [Fact]
    public void ALateListenerReceivesTheLastMessage()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        var notifications = Wait(ServiceManager.Get<FirebaseNotificationService>());
        Host.WaitUntil(() => notifications.FcmToken.Value is not null);
        Wait(cloud.Messaging.SendAsync(
            notifications.FcmToken.Value!,
            new("Hello", "Time to play.", new Dictionary<string, string> { ["url"] = "home/" })));
        Host.WaitUntil(() => notifications.Message.Value is not null);
        List<string> received = [];
        // The message arrived before this subscription. A cold subscription hands over the current
        // value immediately, so no further wait is needed.
        notifications.Message.Subscribe(m => received.Add(m.Data["url"]), ObservableSubscription.Cold);
        Assert.Equal(["home/"], received);
    }

    [Fact]
    public void SendsAReminderOnTimeIfItsConditionHolds()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        var notifications = Wait(ServiceManager.Get<FirebaseNotificationService>());
        Host.WaitUntil(() => notifications.FcmToken.Value is not null);
        var scheduler = (FirebaseScheduler)Wait(ServiceManager.Get<IScheduler>());
        // Stores the device's token where the scheduler keeps its workflow data, so that a due
        // reminder has a device to go to.
        Wait(scheduler.WorkflowVm!.Child("fcm_token").SetValueAsync(notifications.FcmToken.Value));
        Wait(scheduler.UserProfile!.Child("usage/session_count").SetValueAsync(3));
        var soon = Host.Stage.Clock.UtcNow.UtcDateTime.AddSeconds(10);
        // The profile holds a session count of 3. This reminder asks for 2 and must be dropped,
        // while the one below asks for 3 and must be sent.
        Wait(scheduler.Add(soon, new Reminder("Too late"), scheduler.CheckProfile("usage/session_count", 2)));
        // Add returns what Clear needs to take the reminder back before it is due.
        Wait(scheduler.Clear(Wait(scheduler.Add(soon, new Reminder("Taken back")))));
        Wait(scheduler.Add(soon, new Reminder("Play"), scheduler.CheckProfile("usage/session_count", 3)));
        List<string?> received = [];
        notifications.Message.Subscribe(m => received.Add(m.Title), ObservableSubscription.Cold);
        Host.Step(9 * 60);
        Wait(cloud.SettleAsync());
        Assert.Empty(received);
        Host.Step(2 * 60);
        Host.WaitUntil(() => received.Count > 0);
        // Settles once more after the first message, so that a reminder sent by mistake would be
        // in the list before it is compared.
        Wait(cloud.SettleAsync());
        Host.Step();
        Assert.Equal(["Play"], received);
    }

    [Fact]
    public void EventsContainTheDeviceProperties()
    {
        var cloud = AddDevice("a");
        FirebaseAnalytics analytics = new(cloud.Recorder);
        analytics.SetSuperParameter("plan", true, default);
        var now = Host.Stage.Clock.UtcNow.UtcDateTime;
        analytics.Track(
            "song_play", new() { ["song"] = new string('a', 60) + new string('b', 90) }, now.AddSeconds(-1));
        analytics.Track("player", new() { ["device_orientation"] = "portait" }, now);
        analytics.SetUserProperty("ga_name", "x");
        var records = Wait(cloud.Recorder.ReadAsync(5));
        var record = records.Single(r => r.Name == "song_play");
        // Of the 150 characters only the last 100 are kept: 60 - 50 = 10 times a, then all 90 b.
        // Long values are cut at the front.
        Assert.Equal(new string('a', 10) + new string('b', 90), record.Parameters["song"].AsText);
        // The super parameter true is recorded as 1. The timestamp is the time given to Track, one
        // second before the clock's 10:00:00, and not the time of recording.
        Assert.Equal(("portrait", 1, "2030-05-15 09:59:59"), (
            record.Parameters["device_orientation"].AsText, record.Parameters["plan"].AsInt,
            record.Parameters["timestamp"].AsText));
        // A report's own parameters are not overwritten.
        Assert.Equal("portait", records.Single(r => r.Name == "player").Parameters["device_orientation"].AsText);
        Assert.Contains(Host.Log, l => l.Level == LogLevel.Error && l.Text.Contains("ga_name"));
        FirebaseAnalytics.LogEventDirectly(
            cloud.Recorder, "early", new() { ["at"] = TimeSpan.FromSeconds(1), ["n"] = 2 });
        // The newest record holds only the parameters passed in, without plan, orientation or
        // timestamp. The time span is written as text and the number stays a number.
        Assert.Equal("""{"at":"00:00:01","n":2}""", Wait(cloud.Recorder.ReadAsync(1))[0].Parameters.ToJson());
    }
}
