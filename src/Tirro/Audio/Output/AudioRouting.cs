namespace Modules.Audio;

public sealed class EngineEventWithRouting : SceneEvent<Routing>;

/// <summary>Tells through which kind of device the sound plays, such as headphones, and raises events when that
/// changes.</summary>
public sealed class AudioRouting : SingletonBehaviour<AudioRouting>
{
    private const string WearsHeadphonesKey = "wears-headphones";

    /// <summary>The key of the name of the device for which the learner has confirmed headphones, stored after it
    /// disappeared.</summary>
    private const string KnownHeadphonesKey = "known-headphones";

    /// <summary>The seconds until a lost device counts as gone. Wireless headsets disappear for a moment when their
    /// microphone starts; closing it then would make them switch back and forth.</summary>
    private const float MaxAbsenceSeconds = 2;

    /// <summary>Words in the names of devices, with the name of the route that each stands for.</summary>
    private static readonly (string Word, string Route)[] RouteWords =
    [
        ("bluetooth", "Bluetooth"), ("airpods", "Bluetooth"), ("buds", "Bluetooth"), ("headphone", "Headphones"),
        ("headset", "Headphones"), ("earphone", "Headphones"),
    ];

    /// <summary>The routing for each name of a route.</summary>
    private static readonly Dictionary<string, Routing> NameToRouting = new()
    {
        ["Speakers"] = Routing.Speaker, ["Receiver"] = Routing.Speaker, ["Speaker"] = Routing.Speaker,
        ["Headphones"] = Routing.Headphones, ["Bluetooth"] = Routing.Bluetooth, ["Other"] = Routing.Other,
    };

    /// <summary>Runs while a lost device may still come back; null otherwise.</summary>
    private DelayedCall? _absence;

    public Routing CurrentRouting { get; private set; } = Routing.Speaker;

    public EngineEventWithRouting OnRoutingChanged { get; } = new();

    public SceneEvent OnDeviceUnplugged { get; } = new();

    // The settings of an audio session have no effect on desktop systems.
    public IOSAudioSessionMode AudioSessionMode { get; set; }

    public IOSAudioSessionCategory AudioSessionCategory { get; set; }

    public IOSAudioSessionCategoryOption AudioSessionCategoryOption { get; set; }

    /// <summary>Whether the learner has confirmed to wear headphones, since devices don't report it reliably.</summary>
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
    public static string RouteOf(string device) =>
        RouteWords.FirstOrDefault(w => device.Contains(w.Word, StringComparison.OrdinalIgnoreCase)).Route ?? "Speakers";

    public void DispatchRoutingChange(string route)
    {
        CurrentRouting = NameToRouting.GetValueOrDefault(route, Routing.Other);
        Log.Message($"Routing changed to {CurrentRouting} '{route}'");
        OnRoutingChanged.Raise(CurrentRouting);
    }

    /// <summary>Raises the event. The text isn't used.</summary>
    public void DispatchOnDeviceUnplugged(string text) => OnDeviceUnplugged.Raise();

    protected override void OnAwake() => Object.Name = "AudioRouting";

    protected override void OnStart()
    {
        base.OnStart();
        Log.Message($"Registering routing observer {Object.Name}.{nameof(DispatchRoutingChange)}");
        CurrentRouting = NameToRouting[CurrentRoute()];
        Stage.Running.SoundDevicesChanged += UpdateRouting;
        Stage.Running.SoundOutputLost += OnOutputLost;
    }

    protected override void DestroyStep()
    {
        base.DestroyStep();
        Stage.Running.SoundDevicesChanged -= UpdateRouting;
        Stage.Running.SoundOutputLost -= OnOutputLost;
        _absence?.Cancel();
    }

    private static string CurrentRoute() =>
        IsWearingHeadphones ? "Headphones" : RouteOf(Stage.Running.Host.SoundOutputName);

    private void OnOutputLost(string device)
    {
        _absence ??= Stage.Running.Delays.Call(MaxAbsenceSeconds, () =>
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
        _absence?.Cancel();
        _absence = null;
        UpdateRouting();
    }

    private void UpdateRouting()
    {
        if (_absence is not null)
            return;
        var route = CurrentRoute();
        if (NameToRouting[route] != CurrentRouting)
            DispatchRoutingChange(route);
    }
}
