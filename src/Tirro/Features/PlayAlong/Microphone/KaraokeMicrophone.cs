using Modules.Audio;
using Orvo.Core.Utility;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>Listens to the learner, if it may, and if the song does not come out of a speaker and drown the
/// instrument.</summary>
internal sealed class KaraokeMicrophone : BasicBehaviour
{
    private Routing _routing;
    private bool _hasAsked;

    /// <summary>The input works only while the learner can be heard.</summary>
    public KaraokeMicrophone(Behaviour audioInput, TirrookeConfiguration config)
    {
        AudioInput = audioInput;
        Chip = new(config, SetChordInfo);
    }

    public Behaviour AudioInput { get; }

    public ChordDetectionSettingsButton Chip { get; }

    public event Action<HearingObstacle>? ObstacleChanged;

    public event Action? OnChordInfoPressed;

    /// <summary>The learner reads something, and can't play meanwhile.</summary>
    public event Action? Interrupted;

    public event Action? Resumed;

    public event Action? OnMicRequestPopUp;

    public event Action? OnMicAllowed;

    public event Action? OnMicDenied;

    public bool IsTracking =>
        MicPermission.MicrophonePermission == PermissionState.Granted && _routing != Routing.Speaker;

    /// <summary>What the page tells the learner.</summary>
    public bool IsHearing => Obstacle == HearingObstacle.None;

    public HearingObstacle Obstacle => ChordTrackingInfo.FindObstacle(MicPermission.MicrophonePermission, _routing);

    public void OnAudioRouteChange(Routing routing)
    {
        _routing = routing;
        UpdateMicrophoneState();
    }

    /// <summary>Nobody is asked twice. Whoever has let the tuner listen still hears of headphones before a first
    /// song.</summary>
    public void RequestMicPermission()
    {
        UpdateMicrophoneState();
        var isMissing = MicPermission.MicrophonePermission switch
        {
            PermissionState.NotRequested => true,
            PermissionState.Granted =>
                !IsTracking && PlayAlongTutorial.IsDue(CoreModelLocator.CoreModel.Value.TirrookeData),
            _ => false,
        };
        if (_hasAsked || !isMissing)
            return;
        _hasAsked = true;
        Explain();
    }

    /// <summary>Tells what is missing, and offers to change it.</summary>
    public void SetChordInfo()
    {
        OnChordInfoPressed?.Invoke();
        Explain();
    }

    protected override void EnableStep() => Stage.Running.Microphone.Changed += ShowState;

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= ShowState;

    protected override void OnEnterForeground() => UpdateMicrophoneState();

    private void Explain()
    {
        var permission = MicPermission.MicrophonePermission;
        var asks = permission != PermissionState.Granted;
        if (asks)
            OnMicRequestPopUp?.Invoke();
        Interrupted?.Invoke();
        ChordTrackingInfo.ShowInfo(permission, _routing).Then(() =>
        {
            UpdateMicrophoneState();
            Resumed?.Invoke();
            if (asks)
                TrackMicPermission();
        });
    }

    private void TrackMicPermission() =>
        (MicPermission.MicrophonePermission == PermissionState.Granted ? OnMicAllowed : OnMicDenied)?.Invoke();

    private void UpdateMicrophoneState()
    {
        if (!Exists)
            return;
        AudioInput.Enabled = IsTracking;
        ShowState();
    }

    private void ShowState()
    {
        Chip.SetActive(IsHearing);
        ObstacleChanged?.Invoke(Obstacle);
    }
}
