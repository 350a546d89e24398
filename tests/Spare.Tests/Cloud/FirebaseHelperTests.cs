using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Spare.Tests;

public sealed class FirebaseHelperTests : LaunchedDevicesTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void RecoversTheUserOfADevice(bool hasLostSession)
    {
        var uid = Launch(AddDevice("a"))?.Uid;
        FirebaseIdentityProvider.ClearAnonymousIdentity();
        if (hasLostSession)
            File.Delete(Path.Combine(Host.Folders.Data, "a", "session"));
        Assert.Equal(hasLostSession ? null : uid, Launch(AddDevice("a"), signsIn: false)?.Uid);
        UserIdentityConnector connector = new();
        Promise connectivity = new();
        var begun = connector.Begin(
            FirebaseIdentityProvider.PublicIdentity(), FirebaseIdentityProvider.PrivateIdentity(connectivity));
        Host.Step(10);
        Assert.Equal(hasLostSession, begun.IsPending);
        connectivity.Resolve();
        Wait(begun);
        Assert.Equal(uid, connector.Identity.Uid);
        Assert.Equal(uid, Launch(AddDevice("a"))?.Uid);
        Assert.DoesNotContain(Host.Log, l => l.Text.Contains(uid!));
    }

    [Fact]
    public void StoresTheInstallationInTheProfile()
    {
        var cloud = AddDevice("a");
        var profile = cloud.Database.Root.Child($"v1/users/{Launch(cloud)?.Uid}/apps/t");
        Wait(FirebaseInstanceHelper.SaveInstanceIdsToProfile());
        var known = Wait(profile.Child("firebase").GetValueAsync());
        Assert.Equal(cloud.Recorder.InstanceId, known.Child("instance-id").Value);
        Assert.Equal(Wait(cloud.Messaging.GetTokenAsync()), known.Child("instance-token").Value);
        var instance = Wait(ServiceManager.Get<FirebaseService.FirebaseInstance>());
        ((Observable<string?>)instance.Id).Value = "another";
        Assert.Equal("another", Wait(profile.Child("firebase/instance-id").GetValueAsync()).Value);
    }

    [Fact]
    public void ContinuesOnTheEngineThreadUnlessCancelled()
    {
        using CancellationTokenSource cancellation = new();
        var answer = Task.FromResult(3);
        var heard = answer.ContinueWithOnEngineThread(static done => (done.Result, MainThread.IsCurrent));
        var unwanted = answer.ContinueWithOnEngineThread(static _ => { }, cancellation);
        cancellation.Cancel();
        Assert.False(heard.IsCompleted);
        Assert.Equal((3, true), Wait(heard));
        Host.WaitUntil(() => unwanted.IsCompleted);
        Assert.True(unwanted.IsCanceled);
    }
}
