using Backend;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>Receives the cloud's messages to this device, if the learner allows notifications.</summary>
public sealed class FirebaseNotificationService
{
    public const string NotificationPermissionStateKey =
        "orvo.remoting.firebaseconnector.notification_permission_state";

    private readonly Messaging _messaging;
    private readonly ReplayingObservable<CloudMessage> _message = new(allowDuplicates: true);
    private readonly Observable<string?> _fcmToken = new();
    private bool _isAttached;

    public FirebaseNotificationService(Messaging messaging)
    {
        _messaging = messaging;
        PermissionManager = new(NotificationPermissionStateKey, RequestNotificationPermission, PermissionState.Granted);
        PermissionManager.Subscribe(OnNotificationPermissionChange, ObservableSubscription.Hot);
    }

    /// <summary>The token by which the cloud sends messages to this device.</summary>
    public IObservable<string?> FcmToken => _fcmToken;

    /// <summary>The messages. New observers also get earlier ones of this run.</summary>
    public IObservable<CloudMessage> Message => _message;

    public RequestDelegatePermissionManager PermissionManager { get; }

    /// <summary>Always granted, since desktops don't ask. The learner can switch notifications off in the
    /// settings.</summary>
    public static Promise<PermissionState> RequestNotificationPermission() =>
        Promise<PermissionState>.Resolved(PermissionState.Granted);

    /// <summary>Shortens a token for the log, since anybody who knows it can send messages to the device.</summary>
    internal static string Shorten(string token) => token[..Math.Min(4, token.Length)] + "…";

    private void OnNotificationPermissionChange(PermissionState state)
    {
        Log.Message($"[FirebaseNotificationService] OnNotificationPermissionChange, state: {state}");
        if (state != PermissionState.Granted || _isAttached)
            return;
        _isAttached = true;
        _messaging.TokenReceived += OnTokenReceived;
        _messaging.MessageReceived += OnReceiveNotification;
        UpdateFcmTokenAsync().LogErrors();
    }

    private async Task UpdateFcmTokenAsync()
    {
        try
        {
            OnTokenReceived(await _messaging.GetTokenAsync());
        }
        catch (CloudException)
        {
            // The token arrives by itself once there is a network.
        }
    }

    private void OnTokenReceived(string token)
    {
        Log.Message($"[FirebaseNotificationService] OnTokenReceived, {Shorten(token)}");
        _fcmToken.Value = token;
    }

    private void OnReceiveNotification(CloudMessage message)
    {
        if (PermissionManager.Value != PermissionState.Granted)
            return;
        var data = string.Join(',', message.Data.Select(static p => $"({p.Key}:{p.Value})"));
        Log.Message($"[FirebaseNotificationService] OnReceiveNotification, body: {message.Text}, data: {data}");
        _message.Value = message;
    }
}
