using Backend;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Utility;
using Orvo.Remoting;

namespace Ostra.Cloud.Firebase;

/// <summary>Reads settings that can be changed in the cloud, without a new version of the application. They are fetched
/// at the start, when another learner signs in, and when the cloud asks for it.</summary>
public sealed class FirebaseRemoteConfig(global::Backend.Cloud cloud) : BasicObject, IRemoteConfig
{
    public const string SystemMessageTopic = "velmora_system";

    /// <summary>The age in seconds from which values are fetched again: half a day.</summary>
    private const int DefaultCacheExpiration = 43200;
    private const int ImmediateCacheExpiration = 0;
    private const int MaxBackoffSeconds = 300;
    private static readonly TimeSpan StartTimeout = TimeSpan.FromSeconds(10);

    private readonly TimeProvider _time = Stage.Running.Clock.Provider;
    private readonly RemoteConfiguration _configuration = cloud.Configuration;
    private Task? _pendingFetch;

    public Action? OnConfigChanged { get; set; }

    public Promise InitialFetch { get; } = new();

    public void SetDefaultConfig(IReadOnlyDictionary<string, object> defaults) =>
        _configuration.SetDefaults(defaults.Select(static p => new KeyValuePair<string, object?>(p.Key, p.Value)));

    public string GetString(string key) => _configuration.GetText(key);

    public int GetInt(string key) => (int)_configuration.GetLong(key);

    public float GetFloat(string key) => (float)_configuration.GetDouble(key);

    public bool GetBool(string key) => _configuration.GetBool(key);

    public byte[] GetBytes(string key) => _configuration.GetBytes(key);

    public ValueSource GetSource(string key) => (ValueSource)_configuration.GetSource(key);

    public IEnumerable<string> GetKeysByPrefix(string? prefix) => _configuration.GetKeys(prefix);

    public Promise Fetch(bool forceImmediate = false) =>
        FetchAsync(forceImmediate ? ImmediateCacheExpiration : DefaultCacheExpiration).PromiseOnMainThread();

    /// <summary>Starts to fetch. The start of the application waits for it no longer than 10 seconds.</summary>
    public async Task<IRemoteConfig> Begin()
    {
        Log.Message("FirebaseRemoteConfig: Begin");
        var expiration = CompilerDirectives.DEVELOPMENT_BUILD ? ImmediateCacheExpiration : DefaultCacheExpiration;
        SubscribeToChanges().LogErrors();
        SubscribeToUser().LogErrors();
        var fetching = FetchAsync(expiration);
        // Without a network the last values are used.
        if (!await cloud.CanStartOfflineAsync())
            await Task.WhenAny(fetching, Task.Delay(StartTimeout, _time));
        return this;
    }

    /// <summary>Fetches the configuration if the message says that it has changed.</summary>
    public void OnMessageReceived(CloudMessage? message)
    {
        if (message is null || !message.Data.TryGetValue("remote_config_state", out var state) || state != "stale")
            return;
        Log.Attention("FirebaseRemoteConfig, Should fetch remote config from server");
        Fetch(forceImmediate: true);
    }

    /// <summary>Fetches again when the cloud sends a message. Subscribes through the notification service, since
    /// another subscriber would consume the messages that wait for the learner.</summary>
    private async Task SubscribeToChanges()
    {
        var notifications = await ServiceManager.DependOn<FirebaseNotificationService>(typeof(IRemoteConfig));
        await notifications.PermissionManager.WaitFor(static state => state == PermissionState.Granted);
        notifications.Message.Subscribe(OnMessageReceived, ObservableSubscription.Cold);
        try
        {
            Log.Message("FirebaseRemoteConfig, Subscribing to remote config push notifications.");
            await cloud.Messaging.SubscribeAsync(SystemMessageTopic);
        }
        catch (CloudException error)
        {
            Log.Failure(
                error, $"FirebaseRemoteConfig, Subscribing to remote config push notifications failed with: {error}");
        }
    }

    private async Task SubscribeToUser()
    {
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(IRemoteConfig));
        await user.WaitFor(static user => user is not null);
        user.Subscribe(_ => Fetch(forceImmediate: true), ObservableSubscription.Hot);
    }

    private async Task FetchAsync(int expiration)
    {
        while (_pendingFetch is { } running)
            await running.ContinueWith(static _ => { }, TaskScheduler.Default);
        for (Backoff backoff = new(1, MaxBackoffSeconds); ;)
        {
            var pause = backoff.NextPause();
            try
            {
                _pendingFetch = FetchAndActivate(expiration);
                await _pendingFetch;
                InitialFetch.TryResolve();
                return;
            }
            catch (Exception error)
            {
                Log.Message($"[FirebaseRemoteConfig] Waiting {pause.TotalSeconds}s to retry: {error.Message}");
            }
            finally
            {
                _pendingFetch = null;
            }

            await Task.Delay(pause, _time);
        }
    }

    private async Task FetchAndActivate(int expiration)
    {
        Log.Message("[FirebaseRemoteConfig] Performing fetch");
        await _configuration.FetchAsync(TimeSpan.FromSeconds(expiration));
        await _configuration.ActivateAsync();
        try
        {
            OnConfigChanged.InvokeAll();
        }
        catch (Exception error)
        {
            Log.Error($"[RemoteConfig] While calling OnConfigChange handler: {error}");
        }

        Log.Message("[FirebaseRemoteConfig] Completed fetch");
    }
}
