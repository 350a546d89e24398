using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Learning;

namespace UI.Routing;

using Tirro.Shell;

/// <summary>Shows what the cloud tells this device, and opens the page that a message names.</summary>
public sealed class TirroPushMessageLinkHandler : LifecycleBehaviour
{
    protected override void StartStep()
    {
        base.StartStep();
        Begin().LogErrors();
    }

    /// <summary>Messages that came before the start are heard, too.</summary>
    private async Task Begin()
    {
        var services = ServiceManager.ResolveFor<TirroPushMessageLinkHandler>();
        var (cloud, notifications) = await services.Async<Cloud, FirebaseNotificationService>();
        Log.Attention("Firebase Installation ID " + cloud.Records.InstanceId);
        SubscribeUntilDestroy(notifications.Message, OnReceiveNotification, ObservableSubscription.Cold);
    }

    private static void OnReceiveNotification(CloudMessage message)
    {
        if (message.Title is not null || message.Text is not null)
            Stage.Running.Host.Notify(message.Title ?? TirroLogic.ApplicationName, message.Text ?? "");
        if (message.Data.GetValueOrDefault("url") is { Length: > 0 } url)
            OnReceiveMessageWithUrl(url);
    }

    /// <summary>The last of those that come before the first page is that page.</summary>
    private static void OnReceiveMessageWithUrl(string url)
    {
        if (TirroLogic.Instance is not { } logic)
            return;
        if (logic.AppReadyPromise.IsPending)
            logic.FirstPage.SetPushMessageFirstPageOverride(url);
        else
            Open(url).LogErrors();
    }

    /// <summary>Nobody loses the page on which they play.</summary>
    private static async Task Open(string url)
    {
        await NoticeQueue.BreakBegun;
        await (FirstPage.IsAbovePage(url) ? RouterSingleton.Route(url) : RouterSingleton.PushUrl(url));
    }
}
