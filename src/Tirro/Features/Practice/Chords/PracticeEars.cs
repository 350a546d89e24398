/*
 * Builds the listening panel and switches the chord evaluator on and off. Changes of permission,
 * microphone, cover and pause all lead to Show, which derives the whole state anew. While hearing
 * is possible, the evaluator's reports reach ShowCompleteness, which fills the bar and picks the
 * words. Otherwise the bar gives way to an explanation and buttons.
 */
using Modules.Audio.Chords;
using Orvo.Core.Utility;
using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Hears whether the wanted chord is played, and shows how much of it. Where nothing can be heard it says why,
/// and lets the learner go on all the same.</summary>
internal sealed class PracticeEars : BasicBehaviour
{
    private const float Nearly = 0.3f;

    private readonly MicrophonePermissionChecker _permission;
    private readonly RoundedImage _ground = new() { Radius = Cards.Radius };
    private readonly Icon _icon = new();
    private readonly TextLabel _words = Parts.Label("", "Title 3", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _bar, _ways, _allow;
    private readonly ProgressBar _heard;
    private Routine? _pause;
    private bool _isPaused;

    public PracticeEars(Action next)
    {
        Cover = new() { Covered = { Show }, Uncovered = { Show } };
        _bar = Progress.Bar(Place.Bottom(6, 18), 0, "icon-success", Colour.White);
        _bar.Rect.SetOffsets(new(56, 18), new(-16, 24));
        _heard = _bar.Require<ProgressBar>();
        _permission = new() { OnMicPermissionGranted = { Show }, OnMicPermissionDenied = { Show } };
        _allow = Buttons.Quiet("Allow", _permission.OnOpenPlatformPressed, Way());
        _ways = new("Ways")
        {
            Place.Right(8, 140, Buttons.IconSize), new HorizontalGroup { Alignment = new(1, 0.5f) }, _allow,
            Buttons.Quiet("Next", next, Way()),
        };
        Evaluator.OnUpdateCompleteness.AddListener(ShowCompleteness);
        _ = new SceneObject("Listening")
        {
            Place.Bottom(72, 24, PageFrame.Margin), _ground, this, _permission, Evaluator, Cover,
            new SceneObject("Icon") { Place.Left(18, 24, 24), _icon }, new SceneObject("Words") { _words }, _bar, _ways,
        };

        static RectNode Way() => Place.Middle(68, Buttons.CardHeight);
    }

    /// <summary>
    /// Stays off until Show finds that listening is possible.
    /// </summary>
    public ChordAcceptanceEvaluator Evaluator { get; } = new() { Enabled = false };

    public CoverWatch Cover { get; }

    private static bool IsAllowed => MicPermission.MicrophonePermission == PermissionState.Granted;

    /// <summary>Not while the application itself plays a chord.</summary>
    public void Pause(float seconds)
    {
        // Without this, an earlier pause would end the new one too soon.
        _pause?.Stop();
        _pause = StartRoutine(ListenLater());

        IEnumerator<Wait> ListenLater()
        {
            _isPaused = true;
            Show();
            yield return Wait.Seconds(seconds);
            _isPaused = false;
            Show();
        }
    }

    protected override void EnableStep()
    {
        // Show follows at once, since changes while this was disabled were not reported here.
        // DisableStep must remove the same handler.
        Stage.Running.Microphone.Changed += Show;
        Show();
    }

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= Show;

    private void Show()
    {
        // The permission and cover callbacks stay connected while this is disabled, so they can
        // arrive then.
        if (!ActiveAndEnabled)
            return;
        // A pause or a cover stops only the evaluator. The panel keeps its listening look, which
        // depends on permission and microphone state.
        Evaluator.Enabled = IsAllowed && !_isPaused && !Cover.IsCovered;
        var state = Stage.Running.Microphone.State;
        var isHearing = IsAllowed && state is not (MicrophoneState.Missing or MicrophoneState.Busy);
        _ground.Colour = Looks.Colour(isHearing ? "surface-success" : "surface-sunken");
        _icon.Shape = Looks.Icon(isHearing ? "microphone" : "microphone-off");
        _icon.Colour = Looks.Colour(isHearing ? "text-success-darker" : "mic-off");
        _words.Colour = Looks.Colour(isHearing ? "text-success-darker" : "text-secondary");
        (_bar.Active, _ways.Active, _allow.Active) = (isHearing, !isHearing, !IsAllowed);
        // The words leave 28 below for the bar, which ends at 24. On the right, -148 clears both
        // buttons (8 + 140), and -80 clears Next alone (8 + 68).
        _words.Rect.SetOffsets(new(56, isHearing ? 28 : 0), new(isHearing ? -16 : IsAllowed ? -80 : -148, 0));
        if (isHearing)
            ShowCompleteness(0);
        else
            _words.Text = !IsAllowed ? "The microphone is off."
                : state == MicrophoneState.Missing ? "No microphone found. Play, then tap Next."
                : "The microphone is silent. Play, then tap Next.";
    }

    private void ShowCompleteness(float completeness)
    {
        // A report from the evaluator must not overwrite the explanation shown while nothing can
        // be heard.
        if (!_bar.Active)
            return;
        // The bar counts in percent: 0.45 gives 45 and "Nearly there", as it lies between Nearly
        // and 1.
        _heard.Progress = 100 * Math.Clamp(completeness, 0, 1);
        _words.Text = completeness < Nearly ? "Strum, and let it ring"
            : completeness < 1 ? "Nearly there, keep it ringing" : "That's it";
    }
}
