/*
 * Runs the tune page on one observable state that holds mode, chosen string, tuned strings and
 * tuner type. StartStep opens a cursor on that state and subscribes methods to its fields;
 * touches, the tuner logic and the tutorial then change the state, and the subscriptions bring the
 * view after it. UpdateStep handles what depends on time: the end of the freeze and the rest after
 * silence. Disabling empties the list of tuned strings, and destroying gives back the microphone
 * listeners.
 */
using Modules.Audio.Tuner;
using Orvo.Remoting.Storage;
using Orvo.UI;
using Tirro.Browser;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tune;

using Orvo.Core;

/// Tunes one string after the other, by the microphone or by ear.
public sealed partial class TunePageViewContent : TunePageLink.Content, IContentRenderingContext
{
    private const float SilentFor = 2;
    private const float HintOffset = 0.5f;

    /// <summary>
    /// The position is the index into ModeToggles, so both must keep the same order. Manual has no
    /// place here, and StartStep replaces it.
    /// </summary>
    private static readonly TunerMode[] TunerModes = [TunerMode.Automatic, TunerMode.Chromatic, TunerMode.Reference];

    /// <summary>
    /// Null until StartStep; DisableStep allows for that, while Page throws.
    /// </summary>
    private IMutableObservable<TunePageData>? _page;
    private bool _isTuningComplete;
    private bool _animationFreeze;
    /// <summary>
    /// Clock time after which UpdateStep ends the freeze; 0 ends it at the next update.
    /// </summary>
    private double _animationFreezeTime;
    /// <summary>
    /// Clock time of the last offset heard.
    /// </summary>
    private double _tunerUpdateTime;

    public required IReadOnlyList<TunerPeg> Pegs { get; init; }

    /// In the order of the modes: by string, by any note, by ear.
    public required IReadOnlyList<Toggle> ModeToggles { get; init; }

    public required TuneSelectorMover ModeMover { get; init; }
    public required SceneObject ModeToggleParent { get; init; }
    public required TunerHint TooLowText { get; init; }
    public required TunerHint TooHighText { get; init; }
    public required TunerNote NoteName { get; init; }
    public required SceneObject HiLowParent { get; init; }
    public required TunerAdvice HintText { get; init; }
    public required SceneObject DogHouse { get; init; }
    public required NativeTunerLogic TunerLogic { get; init; }
    public required TunerPlayer TunerReferenceSound { get; init; }
    public required SoundSource InTunePlayer { get; init; }
    public required TunerVisualisationBase TunerVisualisation { get; init; }
    public required MicrophonePermissionChecker PermissionChecker { get; init; }
    public SceneObject? ContinueButton { get; init; }
    public SceneObject? SkipTunerButton { get; init; }
    public SceneObject? SkipTunerButtonFtux { get; init; }

    /// For visits in the middle of something else, where no other page is offered.
    public SceneObject? BackButton { get; init; }

    public PopupTutorials? TunerTutorial { get; init; }

    /// Opens the explanations.
    public SceneObject? ToggleTutorials { get; init; }

    public AnimateTutorialInfo? TunerInfo { get; init; }

    /// Shows where they are.
    public SimpleAnimator? TunerInfoBubble { get; init; }

    /// Seconds from one string in tune to the next one.
    public float AutoAdvanceDelay { get; init; } = 2.5f;

    /// For so long the page shows that a string is in tune, whatever it hears.
    public float AnimationFreezeDuration { get; init; } = 1;

    /// <summary>
    /// Raised for each change of the list that CheckCompletion hears of, not just for an added
    /// string.
    /// </summary>
    public SceneEvent OnStringTuned { get; } = new();
    public SceneEvent OnInstrumentTuned { get; } = new();
    public SceneEvent OnMicEnabled { get; } = new();
    public SceneEvent OnPegChange { get; } = new();
    public SceneEvent OnTunerModeChanged { get; } = new();

    public IAssetProvider Assets => SceneData.Assets;

    public bool Animated { get; set; }

    private IMutableObservable<TunePageData> Page =>
        _page ?? throw new InvalidOperationException("The tuner has not begun.");

    private TunerMode Mode => Page.Value.Mode;

    private int ActiveString => Page.Value.ActiveString;

    private static IMutableObservable<InstrumentDefinitionData> Instrument =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();

    public static void BackFromTuner() => RouterSingleton.PopUrl();

    /// <summary>
    /// Skipping raises OnInstrumentTuned as completion does, but tells the scene through
    /// OnSkipTuningLesson. It sends the current address, so call it before leaving the page.
    /// </summary>
    public void OnSkipTuneLesson()
    {
        OnInstrumentTuned.Raise();
        SceneData.OnSkipTuningLesson.Raise(RouterSingleton.CurrentUrl);
    }

    protected override void WakeStep()
    {
        // All three start hidden; ApplyTunerType and Congratulate show those that fit.
        base.WakeStep();
        foreach (var button in new[] { ContinueButton, SkipTunerButton, SkipTunerButtonFtux })
            button?.Active = false;
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<TunerViewModelData> ?? this;
        // Works both ways: a swap on the page is written back into the view's data, whose tuner
        // type stays as it is.
        _page = view.CursorGetSet(static v => v.TunePageData, static (v, page) => v with { TunePageData = page });
        if (Mode == TunerMode.Manual)
            SetMode(TunerMode.Automatic);
        NoteName.Show("");
        // First of all: a page that opens by ear plays a string at once.
        SubscribeUntilDestroy(Instrument.Cursor(static i => i.UkuleleTuning), ChangeTuning);
        // Turns the first toggle on before SelectString is subscribed, so the string the page
        // opens with is not punched.
        ShowStrings(ActiveString);
        SubscribeUntilDestroy(_page.Cursor(static p => p.Mode), ApplyMode);
        SubscribeUntilDestroy(_page.Cursor(static p => p.ActiveString), SelectString);
        var tuned = _page.Cursor(static p => p.TunedStrings);
        SubscribeUntilDestroy(tuned, ShowTuned);
        SubscribeUntilDestroy(tuned, CheckCompletion, ObservableSubscription.Cold);
        SubscribeUntilDestroy(_page.Cursor(static p => p.TunerType), ApplyTunerType);
        // Must be taken back in DestroyStep, or the microphone would go on calling a destroyed
        // page.
        Stage.Running.Microphone.Changed += ShowMicrophone;
        BindToggles();
        BeginTutorial();
    }

    protected override void UpdateStep()
    {
        var now = Stage.Running.Clock.Time;
        // The freeze ends first, so a long silence can lead to Rest in the same update. With the
        // last offset at 10 s and no freeze, Rest begins after 12 s.
        if (_animationFreeze && now > _animationFreezeTime)
            EndFreeze();
        if (!_animationFreeze && _tunerUpdateTime + SilentFor < now)
            Rest();
    }

    protected override void DisableStep()
    {
        // The next visit begins with no string tuned.
        _page?.Swap(static page => page with { TunedStrings = [] });
        base.DisableStep();
    }

    protected override void DestroyStep()
    {
        Stage.Running.Microphone.Changed -= ShowMicrophone;
        StopMicrophone(isDestroyed: true);
        base.DestroyStep();
    }

    private void SetMode(TunerMode mode) => Page.Swap(page => page with { Mode = mode });

    private void SetActiveString(int index) => Page.Swap(page => page with { ActiveString = index });

    private void BindToggles()
    {
        for (var i = 0; i < ModeToggles.Count; i++)
        {
            // Declared inside the loop so that each listener keeps its own mode; the same holds
            // for the index of the pegs below.
            var mode = TunerModes[i];
            ModeToggles[i].Changed.AddListener(isOn =>
            {
                if (isOn)
                    SetMode(mode);
            });
        }

        for (var i = 0; i < Pegs.Count; i++)
        {
            var index = i;
            // Reacts to switching off as well: pressing the chosen peg again brings it to Touch,
            // which turns it back on and, by ear, repeats the tone.
            Pegs[i].Toggle.Changed.AddListener(_ => Touch(index));
        }
    }

    /// A finger on a peg means this string, not any note.
    private void Touch(int index)
    {
        // The first toggle is Automatic. Unlike SetWithoutEvent, this lets its listener change the
        // mode, and it does so before the string is set.
        if (Mode == TunerMode.Chromatic)
            ModeToggles[0].IsOn = true;
        Pegs[index].Toggle.SetWithoutEvent(true);
        SetActiveString(index);
        // SelectString leaves out the tone for a peg that is already on, so it is played here.
        if (Mode == TunerMode.Reference)
            PlayReference(index);
    }

    private void ApplyMode(TunerMode mode)
    {
        // A mode without a toggle gives -1 and changes nothing.
        var place = Array.IndexOf(TunerModes, mode);
        if (place < 0)
            return;
        ModeToggles[place].SetWithoutEvent(true);
        ModeMover.Selected(place);
        // The freeze belongs to the mode that was left.
        if (_animationFreeze)
            _animationFreezeTime = 0;
        TunerVisualisation.Mode = TunerMeterState.Active;
        // If the object is inactive, StartMicrophone sets the input itself when it activates the
        // logic.
        if (TunerLogic.Object.ActiveInTree)
            TunerLogic.AudioInputActive = mode != TunerMode.Reference;
        // Before PlayReference below, or the new tone would be stopped as well.
        TunerReferenceSound.StopAudio();
        TunerReferenceSound.AudioSource.Stop();
        NoteName.Show("");
        HiLowParent.Active = mode != TunerMode.Reference;
        HintText.Begin(mode);
        HintText.IsDeaf = false;
        // Only among all notes there may be none.
        if (mode != TunerMode.Chromatic && ActiveString < 0)
            SetActiveString(Math.Max(0, FirstUntuned(Page.Value.TunedStrings)));
        if (mode == TunerMode.Reference)
        {
            TunerVisualisation.Mode = TunerMeterState.Inactive;
            // A missing permission may have hidden it, and the reference tone needs no microphone.
            DogHouse.Active = true;
            PlayReference(ActiveString);
        }
        else
        {
            // The names cross over: in the page's Automatic mode the page picks the string, so the
            // logic is set to Manual; in chromatic mode the logic picks, and FollowLogic passes
            // its choice on.
            var isAutomatic = mode == TunerMode.Automatic;
            TunerLogic.StringSelectionMode =
                isAutomatic ? TunerLogicBase.StringSelection.Manual : TunerLogicBase.StringSelection.Automatic;
            TunerVisualisation.Range = isAutomatic ? 2 : 0.5f;
            AskForMicrophone();
            // When the microphone already runs, the call above starts nothing, and this one shows
            // its present state.
            ShowMicrophone();
        }

        // Last, so that listeners find the new mode fully applied.
        OnTunerModeChanged.Raise();
    }

    private void ApplyTunerType(TunerType type)
    {
        ModeToggleParent.Active = type != TunerType.Slim;
        SkipTunerButton?.Active =
            type == TunerType.Slim && RouterSingleton.GetQueryFirstParameter("lesson_number") is not null;
        SkipTunerButtonFtux?.Active = type == TunerType.TunerFtux;
        BackButton?.Active = type == TunerType.Slim;
        TunerTutorial?.Object.Active = type == TunerType.Standard;
        ToggleTutorials?.Active = type == TunerType.Standard;
        // Slim hides the mode switch, so the learner could not leave another mode.
        if (type == TunerType.Slim && Mode != TunerMode.Automatic)
            SetMode(TunerMode.Automatic);
    }
}
