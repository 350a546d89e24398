namespace Modules.Audio;

/// <summary>An event with the kind of device through which the sound plays now.</summary>
public sealed class EngineEventWithRouting : SceneEvent<Routing>;

/// <summary>Tells through which kind of device the sound plays, such as headphones, and raises events when that
/// changes.</summary>
public sealed class AudioRouting : SingletonBehaviour<AudioRouting>
{
    private const string WearsHeadphonesKey = "wears-headphones";

    /// <summary>The key under which the name of unplugged headphones is stored, so that they are recognised when they
    /// return.</summary>
    private const string KnownHeadphonesKey = "known-headphones";

    /// <summary>The seconds until a lost device counts as gone. Wireless headsets disappear for a moment when their
    /// microphone starts; closing it then would make them switch back and forth.</summary>
    private const float MaxAbsenceSeconds = 2;

    /// <summary>Words in the names of devices, with the route that each tells.</summary>
    private static readonly (string Word, string Route)[] RouteWords =
    [
        ("bluetooth", "Bluetooth"), ("airpods", "Bluetooth"), ("buds", "Bluetooth"), ("headphone", "Headphones"),
        ("headset", "Headphones"), ("earphone", "Headphones"),
    ];

    /// <summary>The kind of device for each route. Routes are names, as phones report them.</summary>
    private static readonly Dictionary<string, Routing> NameToRouting = new()
    {
        ["Speakers"] = Routing.Speaker, ["Receiver"] = Routing.Speaker, ["Speaker"] = Routing.Speaker,
        ["Headphones"] = Routing.Headphones, ["Bluetooth"] = Routing.Bluetooth, ["Other"] = Routing.Other,
    };

    /// <summary>Runs while a lost device may still come back; null otherwise.</summary>
    private DelayedCall? _absenceTimer;

    public Routing CurrentRouting { get; private set; } = Routing.Speaker;

    public EngineEventWithRouting OnRoutingChanged { get; } = new();

    public SceneEvent OnDeviceUnplugged { get; } = new();

    // The settings of an audio session have no effect on desktop systems.
    public IOSAudioSessionMode AudioSessionMode { get; set; }

    public IOSAudioSessionCategory AudioSessionCategory { get; set; }

    public IOSAudioSessionCategoryOption AudioSessionCategoryOption { get; set; }

    /// <summary>Whether the learner has told us that they wear headphones, since devices don't report it
    /// reliably.</summary>
    public static bool IsWearingHeadphones
    {
        get => Stage.Running.Preferences.GetInt(WearsHeadphonesKey) > 0
            || (Stage.Running.Preferences.GetText(KnownHeadphonesKey) is { Length: > 0 } savedName
            && savedName == Stage.Running.Host.SoundOutputName);
        set
        {
            Stage.Running.Preferences.Set(WearsHeadphonesKey, value ? 1 : 0);
            Stage.Running.Preferences.Set(KnownHeadphonesKey, "");
            Instance?.EndAbsence();
        }
    }

    /// <summary>Finds the route for the name of an output device.</summary>
    public static string FindRoute(string device) =>
        RouteWords.FirstOrDefault(w => device.Contains(w.Word, StringComparison.OrdinalIgnoreCase)).Route ?? "Speakers";

    /// <summary>Sets the routing to this route, and raises <see cref="OnRoutingChanged"/>.</summary>
    public void DispatchRoutingChange(string route)
    {
        CurrentRouting = NameToRouting.GetValueOrDefault(route, Routing.Other);
        Log.Message($"Routing changed to {CurrentRouting} '{route}'");
        OnRoutingChanged.Raise(CurrentRouting);
    }

    /// <summary>Raises <see cref="OnDeviceUnplugged"/>. The text isn't used.</summary>
    public void DispatchOnDeviceUnplugged(string text) => OnDeviceUnplugged.Raise();

    protected override void OnAwake() => Object.Name = "AudioRouting";

    protected override void OnStart()
    {
        base.OnStart();
        Log.Message($"Registering routing observer {Object.Name}.{nameof(DispatchRoutingChange)}");
        CurrentRouting = NameToRouting[FindCurrentRoute()];
        Stage.Running.SoundDevicesChanged += UpdateRouting;
        Stage.Running.SoundOutputLost += OnOutputLost;
    }

    protected override void DestroyStep()
    {
        base.DestroyStep();
        Stage.Running.SoundDevicesChanged -= UpdateRouting;
        Stage.Running.SoundOutputLost -= OnOutputLost;
        _absenceTimer?.Cancel();
    }

    private static string FindCurrentRoute() =>
        IsWearingHeadphones ? "Headphones" : FindRoute(Stage.Running.Host.SoundOutputName);

    private void OnOutputLost(string device)
    {
        _absenceTimer ??= Stage.Running.Delays.Call(MaxAbsenceSeconds, () =>
        {
            // The confirmation was about the lost device.
            var preferences = Stage.Running.Preferences;
            if (Stage.Running.Host.SoundOutputName != device && preferences.GetInt(WearsHeadphonesKey) > 0)
            {
                preferences.Set(WearsHeadphonesKey, 0);
                preferences.Set(KnownHeadphonesKey, device);
            }

            EndAbsence();
        });
        DispatchOnDeviceUnplugged("");
    }

    private void EndAbsence()
    {
        _absenceTimer?.Cancel();
        _absenceTimer = null;
        UpdateRouting();
    }

    private void UpdateRouting()
    {
        if (_absenceTimer is not null)
            return;
        var route = FindCurrentRoute();
        if (NameToRouting[route] != CurrentRouting)
            DispatchRoutingChange(route);
    }
}
