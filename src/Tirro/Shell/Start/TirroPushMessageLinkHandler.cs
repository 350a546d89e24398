using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;

namespace UI.Routing;

using Tirro.Shell;

/// <summary>Shows the cloud's messages as notifications, and opens the pages that they name.</summary>
public sealed class TirroPushMessageLinkHandler : LifecycleBehaviour
{
    protected override void StartStep()
    {
        base.StartStep();
        Begin().LogErrors();
    }

    private async Task Begin()
    {
        var services = ServiceManager.ResolveFor<TirroPushMessageLinkHandler>();
        var (cloud, notifications) = await services.Async<Cloud, FirebaseNotificationService>();
        Log.Attention("Firebase Installation ID " + cloud.Recorder.InstanceId);
        SubscribeUntilDestroy(notifications.Message, OnReceiveNotification, ObservableSubscription.Cold);
    }

    private static void OnReceiveNotification(CloudMessage message)
    {
        if (message.Title is not null || message.Text is not null)
            Stage.Running.Host.Notify(message.Title ?? TirroLogic.ApplicationName, message.Text ?? "");
        if (message.Data.GetValueOrDefault("url") is { Length: > 0 } url)
            OnReceiveMessageWithUrl(url);
    }

    /// <summary>Opens the page, or uses it as the first page if none is open yet.</summary>
    private static void OnReceiveMessageWithUrl(string url)
    {
        if (TirroLogic.Instance is not { } logic)
            return;
        if (logic.AppReadyPromise.IsPending)
            logic.FirstPage.SetPushMessageFirstPageOverride(url);
        else
            // The learner may be playing.
            NoticeQueue.RunInBreak(() => Open(url).LogErrors());
    }

    private static async Task Open(string url) =>
        await (FirstPage.IsAbovePage(url) ? RouterSingleton.Route(url) : RouterSingleton.PushUrl(url));
}
