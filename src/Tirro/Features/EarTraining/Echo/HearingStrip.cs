/*
 * Combines two sources, the state of the microphone and the notes passed to Hear, in one strip.
 * Show is the one place that chooses the words, colours and icon, and it runs when the microphone
 * changes, when a new letter is heard and when the strip is enabled or begun. The level bar is the
 * exception: Hear sets it directly on each call.
 */
using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.Tune;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Says which note the microphone hears and how loud, or why it hears none.</summary>
internal sealed class HearingStrip : Behaviour
{
    private const float Height = 72, TextLeft = 56;

    private readonly RoundedImage _ground = new() { Radius = Cards.Radius };
    private readonly Icon _icon = new();
    private readonly TextLabel _words = Parts.Label("", "Title 3", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _micLevelBar = Progress.Bar(Place.Bottom(6, 18), 0, "icon-success", Colour.White);
    /// <summary>
    /// The letter shown last, or empty if none has been heard since Begin.
    /// </summary>
    private string _letter = "";

    public HearingStrip()
    {
        _micLevelBar.Rect.SetOffsets(new(TextLeft, 18), new(-16, 24));
        _words.SmallestSize = 12;
        _ = new SceneObject("Hearing")
        {
            new LayoutElement { Preferred = new(-1, Height) }, this, _ground,
            new SceneObject("Icon") { Place.Left(18, 24, 24), _icon }, new SceneObject("Words") { _words }, _micLevelBar,
        };
    }

    /// <summary>
    /// Forgets the last letter, so that one from an earlier tune isn't shown for the next.
    /// </summary>
    public void Begin()
    {
        _letter = "";
        _micLevelBar.Require<ProgressBar>().Progress = 0;
        Show();
    }

    /// <summary>What was heard last stays readable in silence.</summary>
    public void Hear(float pitch, float energy)
    {
        // Runs before the early return, so the bar also moves in silence or on a held note. An
        // energy of 99 gives 25 * log10(100) = 50, and 9999 gives the full 100.
        _micLevelBar.Require<ProgressBar>().Progress = MicLevelOf(energy);
        // The var pattern matches any letter and is there to name it. A pitch of 0 or less, or the
        // same letter again, leaves the words as they are.
        if (pitch <= 0 || MelodySheetDisplay.LetterOf(pitch) is var letter && letter == _letter)
            return;
        _letter = letter;
        Show();
    }

    protected override void EnableStep()
    {
        // Removed again in DisableStep. Show is also called at once, because the state may have
        // changed while nothing was subscribed.
        Stage.Running.Microphone.Changed += Show;
        Show();
    }

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= Show;

    /// <summary>In percent, full at four powers of ten.</summary>
    private static float MicLevelOf(float energy) => Math.Clamp(25 * MathF.Log10(energy + 1), 0, 100);

    private void Show()
    {
        var state = Stage.Running.Microphone.State;
        // Null means that the strip is hearing. The words for a refused microphone are used just
        // when MicrophoneTrouble has none for that state.
        var trouble = MicrophoneTrouble.Words(state, "go on when you have played it")
            ?? (state == MicrophoneState.Refused ? "The microphone is off. Go on when you have played it." : null);
        var isHearing = trouble is null;
        _ground.Colour = Looks.Colour(isHearing ? "surface-success" : "surface-sunken");
        (_icon.Shape, _icon.Colour) = isHearing ? (Looks.Icon("microphone"), Looks.Colour("text-success-darker"))
            : (Looks.Icon("microphone-off"), Looks.Colour("mic-off"));
        _words.Colour = Looks.Colour(isHearing ? "text-success-darker" : "text-secondary");
        _words.Text = trouble ?? (_letter.Length > 0 ? $"Heard: {_letter}" : "Listening. Take your time.");
        // Leaves the lowest 18 units to the level bar, which is hidden when there is trouble, so
        // the words then get the full height.
        _words.Rect.SetOffsets(new(TextLeft, isHearing ? 18 : 0), new(-16, 0));
        _micLevelBar.Active = isHearing;
    }
}
