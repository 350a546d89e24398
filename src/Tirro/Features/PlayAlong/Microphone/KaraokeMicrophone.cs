using Modules.Audio;
using Orvo.Core.Utility;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>Controls whether chords are listened for. It needs the permission, and headphones, since a speaker would
/// drown the ukulele.</summary>
internal sealed class KaraokeMicrophone : BasicBehaviour
{
    private Routing _routing;
    private bool _hasAsked;

    /// <summary>Takes the component that listens, which is enabled only while the learner can be heard.</summary>
    public KaraokeMicrophone(Behaviour audioInput, TirrookeConfiguration config)
    {
        AudioInput = audioInput;
        SettingsButton = new(config, SetChordInfo);
    }

    public Behaviour AudioInput { get; }

    public ChordDetectionSettingsButton SettingsButton { get; }

    public event Action<HearingObstacle>? ObstacleChanged;

    /// <summary>Raised when the learner opens the explanation.</summary>
    public event Action? OnChordInfoPressed;

    /// <summary>Raised when a popup opens that keeps the learner from playing.</summary>
    public event Action? Interrupted;

    public event Action? Resumed;

    public event Action? OnMicRequestPopUp;

    public event Action? OnMicAllowed;

    public event Action? OnMicDenied;

    /// <summary>Whether the program may listen for chords. <see cref="IsHearing"/> also needs a microphone that
    /// works.</summary>
    public bool IsTracking =>
        MicPermission.MicrophonePermission == PermissionState.Granted && _routing != Routing.Speaker;

    /// <summary>Whether the learner can be heard, as the page shows it.</summary>
    public bool IsHearing => Obstacle == HearingObstacle.None;

    /// <summary>Whether the song drowns the learner, which the page shows in place of hearing them.</summary>
    public bool IsSongTooLoud
    {
        private get;
        set
        {
            if (field == value)
                return;
            field = value;
            ShowState();
        }
    }

    public HearingObstacle Obstacle => ChordTrackingInfo.FindObstacle(MicPermission.MicrophonePermission, _routing);

    public void OnAudioRouteChange(Routing routing)
    {
        _routing = routing;
        UpdateMicrophoneState();
    }

    /// <summary>Asks for the microphone, or for headphones before the learner's first song. It asks only
    /// once.</summary>
    public void RequestMicPermission()
    {
        UpdateMicrophoneState();
        var needsRequest = MicPermission.MicrophonePermission switch
        {
            PermissionState.NotRequested => true,
            PermissionState.Granted =>
                !IsTracking && PlayAlongTutorial.IsDue(CoreModelLocator.CoreModel.Value.TirrookeData),
            _ => false,
        };
        if (_hasAsked || !needsRequest)
            return;
        _hasAsked = true;
        ShowExplanation();
    }

    /// <summary>Opens a popup that explains whether chords are judged, and asks for what is missing.</summary>
    public void SetChordInfo()
    {
        OnChordInfoPressed?.Invoke();
        ShowExplanation();
    }

    protected override void EnableStep() => Stage.Running.Microphone.Changed += ShowState;

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= ShowState;

    protected override void OnEnterForeground() => UpdateMicrophoneState();

    private void ShowExplanation()
    {
        var permission = MicPermission.MicrophonePermission;
        var needsPermission = permission != PermissionState.Granted;
        if (needsPermission)
            OnMicRequestPopUp?.Invoke();
        Interrupted?.Invoke();
        ChordTrackingInfo.ShowInfo(permission, _routing).Then(() =>
        {
            UpdateMicrophoneState();
            Resumed?.Invoke();
            if (needsPermission)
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
        SettingsButton.SetActive(IsHearing, IsSongTooLoud);
        ObstacleChanged?.Invoke(Obstacle);
    }
}
