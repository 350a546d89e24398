using Modules.Audio;
using Modules.Audio.Tuner;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tuner;

using Orvo.Core;

/// <summary>Tunes one string after the other, by the microphone or by ear.</summary>
public sealed class TunePageViewContent : TunePageLink.Content, IContentRenderingContext
{
    /// <summary>Seconds after which the page selects the next string.</summary>
    private const float AutoAdvanceSeconds = 2.5f;

    private readonly TunerMicrophone _microphone = new();
    private readonly TunerMeter _meter;
    private readonly TunerReadout _readout;
    private readonly TunerAdvice _advice = new();
    private readonly TunerHead _head = new();
    private readonly ModeSwitch _modeSwitch = new();
    private readonly TunerHelp _help = new();
    private readonly TunerTutorial _tutorial;
    private readonly SoundSource _inTuneSound = new();
    private readonly TunerPlayer _referenceTone =
        new() { AudioSource = new(), Notes = PackagedSounds.ReferenceTones, RepeatInterval = 2 };
    private readonly TunerButtons _buttons;

    /// <summary>The strings that the page has played to a learner who tunes by ear.</summary>
    private readonly HashSet<int> _comparedStrings = [];
    private readonly SceneObject _helpButton;

    private IMutableObservable<TunePageData>? _page;
    private bool _cannotHear;
    private bool _isTuningComplete;

    /// <summary>Whether the page itself selects the next string. Its peg then shows no hint.</summary>
    private bool _isAdvancing;

    public TunePageViewContent()
    {
        _meter = new(_microphone.Logic, TunerProblemNotice.Build(_microphone.AllowMicrophone));
        _readout = new(_meter, _advice, _microphone.Logic, () => TunerDataObservable.Value,
            tuning => SceneData.TunerDefinition(tuning));
        _tutorial = new(_modeSwitch, _meter, _head, this);
        _buttons = new(OnSkipTuneLesson, FinishByEar);
        _helpButton = Buttons.Icon(
            "help", OpenTunerInfo, Anchored.TopRight(10, 12, Buttons.IconSize, Buttons.IconSize));
        _microphone.Opened.AddListener(Subscribe);
        _microphone.Closing.AddListener(Unsubscribe);
        _microphone.HearingChanged.AddListener(_readout.ShowHearing);
        _microphone.HearingChanged.AddListener(canHear =>
        {
            _cannotHear = !canHear;
            UpdateModesVisibility();
        });
        _readout.StringInTune.AddListener(OnStringInTune);
        _readout.StringDetuned.AddListener(index => TunerDataObservable.Swap(
            page => page with { TunedStrings = [.. page.TunedStrings.Where(tuned => tuned != index)] }));
        // The animation for a tuned string ends as soon as the learner selects another string or mode.
        OnPegChange.AddListener(_meter.Disc.InTuneAnimation.EndAnimation);
        OnTunerModeChanged.AddListener(_meter.Disc.InTuneAnimation.EndAnimation);
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, _readout, new SleepBlocker { IsInUse = () => TunerLogic.HasSignal },
            _microphone.Object,
            new SceneObject("Reference tone") { _referenceTone.AudioSource, _referenceTone },
            new SceneObject("In tune sound") { _inTuneSound },
            TunerLayout.PlaceHead(_buttons.Object, TuningChip.Build(Anchored.TopRight(60, 16, 0, 0)), _helpButton),
            TunerLayout.PlaceModes(_modeSwitch), TunerLayout.PlaceMeter(_meter), TunerLayout.PlaceHint(_advice.Label),
            TunerLayout.PlaceInstrument(_head), TunerLayout.PlaceContinueButton(_buttons.ContinueArea),
            _tutorial.Object, _help.Panel, _help.Bubble,
        };
    }

    public IReadOnlyList<TunerPeg> Pegs => _head.Pegs;

    public TunerHint TooLowText => _meter.TooLow;

    public TunerHint TooHighText => _meter.TooHigh;

    public NativeTunerLogic TunerLogic => _microphone.Logic;

    public SceneEvent OnStringTuned { get; } = new();
    public SceneEvent OnInstrumentTuned { get; } = new();
    public SceneEvent OnMicEnabled { get; } = new();
    public SceneEvent OnPegChange { get; } = new();
    public SceneEvent OnTunerModeChanged { get; } = new();

    public IAssetProvider Assets => SceneData.Assets;

    public bool Animated { get; set; }

    /// <summary>The page's mode, the string that it tunes, and the strings that are done.</summary>
    public IMutableObservable<TunePageData> TunerDataObservable =>
        _page ?? throw new InvalidOperationException("The tuner has not begun.");

    public IObservable<TunerMode> TunerModeObs => TunerDataObservable.Cursor(static page => page.Mode);

    private TunerMode Mode => TunerDataObservable.Value.Mode;

    private int ActiveString => TunerDataObservable.Value.ActiveString;

    private static IMutableObservable<InstrumentDefinitionData> Instrument =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();

    public void OnSkipTuneLesson()
    {
        OnInstrumentTuned.Raise();
        SceneData.OnSkipTuningLesson.Raise(RouterSingleton.CurrentUrl);
    }

    public void OpenTunerInfo() => _help.Toggle();

    public void OpenTunerInfoBubble() => _help.ShowBubble();

    internal void SetMode(TunerMode mode) => TunerDataObservable.Swap(page => page with { Mode = mode });

    internal void SetActiveString(int index) => TunerDataObservable.Swap(page => page with { ActiveString = index });

    /// <summary>Pauses listening and advice while the tutorial explains the page, and resumes them.</summary>
    internal void SetListening(bool isListening)
    {
        _advice.IsShown = isListening;
        _microphone.SetListening(isListening);
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<TunerViewModelData> ?? this;
        _page = view.CursorGetSet(static v => v.TunePageData, static (v, page) => v with { TunePageData = page });
        if (Mode == TunerMode.Manual)
            SetMode(TunerMode.Automatic);
        // Applies the tuning first, since a page that opens by ear plays a string at once.
        SubscribeUntilDestroy(Instrument.Cursor(static i => i.UkuleleTuning), ChangeTuning);
        SubscribeUntilDestroy(
            CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded(),
            leftHand => _head.ArrangeStrings(leftHand));
        ShowStrings(ActiveString);
        SubscribeUntilDestroy(TunerModeObs, ApplyMode);
        SubscribeUntilDestroy(_page.Cursor(static p => p.ActiveString), SelectString);
        var tuned = _page.Cursor(static p => p.TunedStrings);
        SubscribeUntilDestroy(tuned, _head.ShowTuned);
        SubscribeUntilDestroy(tuned, CheckCompletion, ObservableSubscription.Cold);
        SubscribeUntilDestroy(_page.Cursor(static p => p.TunerType), ApplyTunerType);
        _modeSwitch.Bind(SetMode);
        _head.ListenToPegs(OnPegPressed);
        StartRoutine(ExplainFirstVisit());
    }

    protected override void DisableStep()
    {
        _page?.Swap(static page => page with { TunedStrings = [] });
        base.DisableStep();
    }

    private void Subscribe()
    {
        _readout.Subscribe();
        TunerLogic.OnTargetStringChanged.AddListener(OnTargetStringChanged);
        TunerLogic.TargetString = ActiveString;
        OnMicEnabled.Raise();
    }

    private void Unsubscribe()
    {
        _readout.Unsubscribe();
        TunerLogic.OnTargetStringChanged.RemoveListener(OnTargetStringChanged);
    }

    /// <summary>Selects the string whose pitch is heard, in chromatic mode.</summary>
    private void OnTargetStringChanged(int index)
    {
        if (index != ActiveString)
            SetActiveString(index);
    }

    /// <summary>Selects the string of the peg, and leaves chromatic mode.</summary>
    private void OnPegPressed(int index)
    {
        if (Mode == TunerMode.Chromatic)
            SetMode(TunerMode.Automatic);
        Pegs[index].Toggle.SetWithoutEvent(true);
        SetActiveString(index);
        if (Mode == TunerMode.Reference)
            PlayReference(index);
    }

    private void ApplyMode(TunerMode mode)
    {
        // An older version may have stored this mode, which the page has just replaced.
        if (mode == TunerMode.Manual)
            return;
        _modeSwitch.Select(mode);
        StopReference();
        _readout.Begin(mode);
        // Only chromatic mode works without a selected string.
        if (mode != TunerMode.Chromatic && ActiveString < 0)
            SetActiveString(Math.Max(0, FindFirstUntuned(TunerDataObservable.Value.TunedStrings)));
        if (mode == TunerMode.Reference)
            PlayReference(ActiveString);
        else
            _microphone.SetStringSelection(mode, FindFirstUntuned(TunerDataObservable.Value.TunedStrings) < 0);
        _microphone.IsWanted = mode != TunerMode.Reference;
        UpdateTunedButton();
        OnTunerModeChanged.Raise();
    }

    private void ApplyTunerType(TunerType type)
    {
        UpdateModesVisibility();
        _buttons.Show(type);
        _tutorial.Object.Active = _helpButton.Active = type == TunerType.Standard;
        if (type == TunerType.Slim && Mode != TunerMode.Automatic)
            SetMode(TunerMode.Automatic);
    }

    /// <summary>Hides the choice of modes in the middle of a lesson, unless the microphone can't hear and the learner
    /// has to tune by ear.</summary>
    private void UpdateModesVisibility() =>
        _modeSwitch.Object.Active = _cannotHear || TunerDataObservable.Value.TunerType != TunerType.Slim;

    private void ChangeTuning(TuningType tuning)
    {
        TunerInstrumentDefinition.Instance = SceneData.TunerDefinition(tuning);
        _comparedStrings.Clear();
        _head.ShowNames(TunerInstrumentDefinition.StringLabel);
        TunerDataObservable.Swap(static page => page with { TunedStrings = [], ActiveString = 0 });
        var pitches = TunerInstrumentDefinition.StringPitch;
        // Loose strings can be an octave too low, which is 12 semitones. LINQ's Min and Max aren't used, since they
        // would have to be compiled first, while the page opens.
        TunerLogic.SetPitchRange(pitches.Aggregate(Math.Min) - 12, pitches.Aggregate(Math.Max) + 4);
    }

    private void SelectString(int index)
    {
        OnPegChange.Raise();
        if (index >= 0 && index < Pegs.Count && !Pegs[index].Toggle.IsOn)
        {
            Pegs[index].Punch();
            if (Mode == TunerMode.Reference)
                PlayReference(index);
        }

        TunerLogic.TargetString = index;
        ShowStrings(index);
        if (Mode == TunerMode.Automatic)
            _readout.ChangeString();
    }

    private void ShowStrings(int selected)
    {
        _head.Select(selected, withHint: !_isAdvancing);
        _isAdvancing = false;
    }

    /// <summary>Begins the tutorial in the next frame, when the page has read from its URL where the learner comes
    /// from.</summary>
    private IEnumerator<Wait> ExplainFirstVisit()
    {
        yield return Wait.NextFrame;
        _tutorial.Begin();
    }

    /// <summary>Plays the string again and again, and names its note on the disc.</summary>
    private void PlayReference(int index)
    {
        _referenceTone.PlayAudio(index, true);
        _meter.SoundWaves.Active = true;
        _advice.ShowInstruction(TunerMode.Reference);
        if (SoundProblem.Message is null)
            _comparedStrings.Add(index);
        UpdateTunedButton();
        _meter.Disc.Note.Show(index < 0 ? "" : NoteNames.Of(ChordService.PitchForTunerString(index)));
    }

    private void StopReference()
    {
        _referenceTone.StopAudio();
        _referenceTone.AudioSource.Stop();
        _meter.SoundWaves.Active = false;
    }

    private int FindFirstUntuned(IReadOnlyCollection<int> tuned)
    {
        for (var i = 0; i < Pegs.Count; i++)
        {
            if (!tuned.Contains(i))
                return i;
        }

        return -1;
    }

    private void OnStringInTune(int index)
    {
        int[] tuned = [.. TunerDataObservable.Value.TunedStrings.Append(index).Distinct()];
        TunerDataObservable.Swap(page => page with { TunedStrings = tuned });
        if (Mode == TunerMode.Automatic && FindFirstUntuned(tuned) is >= 0 and var next)
            StartRoutine(Advance(index, next));
        _inTuneSound.Clip = PackagedSounds.InTune;
        _inTuneSound.Play();
    }

    /// <summary>Selects the next string after a moment, unless the learner has selected one meanwhile.</summary>
    private IEnumerator<Wait> Advance(int tunedString, int nextString)
    {
        _isAdvancing = true;
        yield return Wait.Seconds(AutoAdvanceSeconds);
        if (ActiveString == tunedString)
            SetActiveString(nextString);
    }

    private void CheckCompletion(IReadOnlyCollection<int> tuned)
    {
        _microphone.SetStringSelection(Mode, FindFirstUntuned(tuned) < 0);
        OnStringTuned.Raise();
        if (tuned.Count >= TunerInstrumentDefinition.StringCount)
            CompleteTuning();
    }

    /// <summary>Shows the button "All four are in tune" once a learner has compared all strings by ear.</summary>
    private void UpdateTunedButton() => _buttons.AsksWhetherTuned =
        !_isTuningComplete && Mode == TunerMode.Reference
            && _comparedStrings.Count >= TunerInstrumentDefinition.StringCount;

    private void FinishByEar()
    {
        StopReference();
        _advice.ShowAllInTune();
        CompleteTuning();
        UpdateTunedButton();
        if (TunerDataObservable.Value.TunerType == TunerType.Slim)
            TunerButtons.BackFromTuner();
    }

    private void CompleteTuning()
    {
        if (_isTuningComplete)
            return;
        _isTuningComplete = true;
        OnInstrumentTuned.Raise();
        SceneData.OnTuningCompleted.Raise(RouterSingleton.CurrentUrl);
        if (TunerDataObservable.Value.TunerType == TunerType.Slim)
        {
            _buttons.ShowContinue();
            return;
        }

        if (TunerDataObservable.Value.TunerType == TunerType.TunerFtux)
            RouterSingleton.PushUrl("home/");
        TunerToPlayPopup.Offer(this).LogErrors();
    }
}
