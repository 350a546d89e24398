using Modules.Audio.Tuner;
using Orvo.Core.Utility;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tuner;

/// <summary>Opens the microphone as soon as the learner allows it, and raises an event when it can hear or no longer
/// can: it may be unplugged, taken by another program or forbidden at any time.</summary>
internal sealed class TunerMicrophone : Behaviour
{
    private const float InTuneFreezeSeconds = 0.2f;

    private readonly MicrophonePermissionChecker _permission;
    private Routine? _starting;
    private bool _isOpen;
    private bool _isWanted;
    private bool _isPaused;

    public TunerMicrophone()
    {
        NativeTuner engine = new();
        Logic = new() { Engine = engine };
        // The permission isn't checked automatically, since the page only listens in some of its modes.
        _permission = new()
        {
            CheckPermissionOnStart = false, CheckPermissionOnForeground = false,
            OnMicPermissionGranted = { Open }, OnMicPermissionDenied = { Close },
        };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Ears") { this, _permission, new SceneObject("Tuner", active: false) { engine, Logic } };
    }

    public NativeTunerLogic Logic { get; }

    /// <summary>Raised when the tuner begins to listen.</summary>
    public SceneEvent Opened { get; } = new();

    /// <summary>Raised before the tuner stops listening.</summary>
    public SceneEvent Closing { get; } = new();

    /// <summary>Raised with whether the microphone can hear.</summary>
    public SceneEvent<bool> HearingChanged { get; } = new();

    /// <summary>Whether the page listens in its current mode. Opens the microphone, and asks the learner for permission
    /// if it is missing.</summary>
    public bool IsWanted
    {
        set
        {
            _isWanted = value;
            if (Logic.Object.ActiveInTree)
                Logic.AudioInputActive = value;
            if (!value)
                return;
            OpenOrAsk();
            UpdateHearing();
        }
    }

    /// <summary>Chooses whether the page sets the string to tune, or the pitch does. Once all strings are done, the
    /// learner checks them in any order.</summary>
    public void SetStringSelection(TunerMode mode, bool areAllTuned)
    {
        Logic.SelectNearestString = mode == TunerMode.Automatic;
        // Automatic mode goes from string to string by itself, so the pitch must not select one.
        Logic.StringSelectionMode = mode == TunerMode.Automatic && !areAllTuned
            ? TunerLogicBase.StringSelection.Manual : TunerLogicBase.StringSelection.Automatic;
    }

    /// <summary>Pauses listening while the tutorial explains the page, and resumes it. Can be called before the
    /// microphone is open.</summary>
    public void SetListening(bool isListening)
    {
        _isPaused = !isListening;
        if (_isOpen)
            Logic.Object.Active = isListening;
    }

    /// <summary>Stores the learner's consent, and asks the system for permission. Called by the button that allows the
    /// microphone.</summary>
    public void AllowMicrophone()
    {
        Stage.Running.MicrophoneConsent.IsGiven = true;
        _permission.RequestMicrophone();
    }

    /// <summary>Opens the microphone, unless the page doesn't listen in its current mode.</summary>
    public void Open()
    {
        if (!_isOpen && _starting is null && _isWanted)
            _starting = StartRoutine(StartListening());
    }

    public void Close()
    {
        EndListening();
        Logic.Object.Active = false;
        if (_isWanted)
            HearingChanged.Raise(false);
    }

    protected override void StartStep() => Stage.Running.Microphone.Changed += UpdateHearing;

    protected override void DestroyStep()
    {
        Stage.Running.Microphone.Changed -= UpdateHearing;
        EndListening();
    }

    private void OpenOrAsk()
    {
        var permission = MicPermission.MicrophonePermission;
        if (permission == PermissionState.Granted)
        {
            Open();
            return;
        }

        HearingChanged.Raise(false);
        if (permission == PermissionState.NotRequested)
            _permission.RequestMicrophone();
    }

    private void UpdateHearing()
    {
        if (_isOpen && _isWanted)
            HearingChanged.Raise(Stage.Running.Microphone.State is MicrophoneState.Open or MicrophoneState.Off);
    }

    private IEnumerator<Wait> StartListening()
    {
        Logic.Object.Active = true;
        Logic.InTuneFreezeDuration = InTuneFreezeSeconds;
        yield return Wait.NextFrame;
        yield return Wait.NextFrame;
        Logic.Enter();
        _isOpen = true;
        _starting = null;
        Opened.Raise();
        Logic.AudioInputActive = _isWanted;
        Logic.Object.Active = !_isPaused;
        UpdateHearing();
    }

    private void EndListening()
    {
        _starting?.Stop();
        _starting = null;
        if (_isOpen)
            Closing.Raise();
        _isOpen = false;
    }
}
