using Tirro.Tuner;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A staff with the notes of a tune, and an indicator for the sound from the microphone. It shows one octave,
/// from the C below the lines to the B on the middle one. Its positions are counted in steps from that C: D is step
/// 1.</summary>
internal sealed class MelodySheetDisplay : ViewModelComponent<MelodySheet?>
{
    /// <summary>By which share of the remaining distance the indicator moves, and a highlight changes, with each
    /// update.</summary>
    private const float FollowFactor = 0.1f;

    /// <summary>The height of a step, relative to the staff's height.</summary>
    private const float StepHeight = 0.125f;

    private const int Octave = 12;
    private const int StepsPerOctave = 7;
    private const int LineCount = 5;

    /// <summary>The width of the clef, relative to the staff's width.</summary>
    private const float ClefWidth = 0.14f;

    /// <summary>How far the letters of the notes are below the lowest line.</summary>
    private const float LetterDistance = 104;

    private static readonly int[] CMajorSemitones = [0, 2, 4, 5, 7, 9, 11, Octave];

    /// <summary>The points of the clef, from the left end of the lowest line, in units of the distance between
    /// lines.</summary>
    private static readonly Vector2[] ClefPoints =
    [
        new(0.3f, 0.62f), new(-0.05f, 0.8f), new(-0.1f, 1.25f), new(0.3f, 1.55f), new(0.78f, 1.2f), new(0.72f, 0.4f),
        new(0.1f, 0.02f), new(-0.6f, 0.4f), new(-0.7f, 1.25f), new(-0.2f, 2.3f), new(0.42f, 3.3f), new(0.5f, 4.3f),
        new(0.24f, 4.8f), new(-0.04f, 4.2f), new(0.08f, 2.6f), new(0.38f, 0), new(0.4f, -0.9f), new(0.08f, -1.35f),
        new(-0.28f, -1.1f),
    ];

    private readonly List<MelodyNoteView> _notes = [];
    private readonly List<TextLabel> _letters = [];
    private readonly DetectedPitchView _detectedPitch = new();
    private readonly SceneObject _notesContainer;

    public MelodySheetDisplay(RectNode rect)
    {
        _notesContainer = new SceneObject("Notes") { RectNode.Fill() }.With(_detectedPitch.Object);
        // The new object becomes this component's Object.
        _ = new SceneObject("Staff") { rect, this }.With(Enumerable.Range(0, LineCount).Select(BuildLine))
            .With(BuildClef(rect.SizeDelta.Y * 2 * StepHeight), _notesContainer);
    }

    /// <summary>Returns the step of a note. Sharps and flats are half-way between two steps.</summary>
    public static float SemitonesToNote(float absolutePitch)
    {
        var pitch = (absolutePitch % Octave + Octave) % Octave;
        var step = Array.FindLastIndex(CMajorSemitones, semitones => semitones <= pitch);
        return step + (pitch - CMajorSemitones[step]) / (CMajorSemitones[step + 1] - CMajorSemitones[step]);
    }

    /// <summary>Returns the step of a sound in the octave that is nearest to the expected note, so that a flat C is
    /// just below C and not at the top of the staff.</summary>
    public static float StepNearTo(int expected, float pitch)
    {
        var nearestPitch = expected + MathF.IEEERemainder(pitch - expected, Octave);
        // If the nearest pitch is in the octave above or below, the steps of that octave are added.
        return SemitonesToNote(nearestPitch)
            + StepsPerOctave * (MathF.Floor(nearestPitch / Octave) - expected / Octave);
    }

    /// <summary>Returns the letter of a note, without its octave.</summary>
    public static string LetterOf(float pitch) =>
        ChordNames.GetPrintedName(NoteNames.LetterOf((int)MathF.Round(pitch)));

    /// <summary>Returns the vertical position of a step, relative to the staff's height. Step 2 is on the lowest line,
    /// at 0.</summary>
    public static float NoteAnchorPositionY(float step) => step * StepHeight - 2 * StepHeight;

    protected override void ModelDidUpdate(MelodySheet? newValue)
    {
        base.ModelDidUpdate(newValue);
        UpdateNotes(newValue?.Melody ?? [], newValue?.CurrentNote ?? 0);
        _detectedPitch.Object.Active = newValue?.CurrentNote >= 0 && newValue.CurrentNote < newValue.Melody.Length;
        if (newValue is null || !_detectedPitch.Object.Active)
            return;
        _detectedPitch.SetValue(newValue.DetectedPitch);
        var indicator = _detectedPitch.Rect;
        var targetX = NoteAnchorX(newValue.CurrentNote, newValue.Melody.Length);
        var x = indicator.AnchorMin.X + (targetX - indicator.AnchorMin.X) * FollowFactor;
        var step = StepNearTo(newValue.Melody[newValue.CurrentNote], newValue.DetectedPitch.Pitch);
        indicator.Anchor = new(x, NoteAnchorPositionY(step));
    }

    private static SceneObject BuildLine(int line) => new("Line")
    {
        new RectNode
        {
            AnchorMin = new(0, 2 * line * StepHeight), AnchorMax = new(1, 2 * line * StepHeight),
            SizeDelta = new(0, 1.5f),
        },
        new RoundedImage { Colour = Theme.Colour("grey/400") },
    };

    /// <summary>Builds the G clef, which curls around the line of the G.</summary>
    /// <param name="lineDistance">The distance between two lines of the staff.</param>
    private static SceneObject BuildClef(float lineDistance) => new("Clef")
    {
        new RectNode
        {
            Anchor = Vector2.Zero, Pivot = Vector2.Zero, Position = new(0.9f * lineDistance, 0), SizeDelta = new(1),
        },
        new Line
        {
            Points = [.. ClefPoints.Select(point => point * lineDistance)], IsSmooth = true, Thickness = 2.6f,
            Colour = Theme.Colour("text-primary"), IsHitTestVisible = false,
        },
        new SceneObject("End")
        {
            Anchored.Middle(8, 8, ClefPoints[^1].X * lineDistance, ClefPoints[^1].Y * lineDistance),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("text-primary"), IsHitTestVisible = false,
            },
        },
    };

    /// <summary>Returns the horizontal position of a note. The notes are spread evenly beside the clef.</summary>
    private static float NoteAnchorX(int note, int count) => float.Lerp(ClefWidth, 1, (note + 1f) / (count + 1));

    private void UpdateNotes(int[] melody, int current)
    {
        if (!_notes.Select(static note => note.Value?.Pitch).SequenceEqual(melody.Select(static pitch => (int?)pitch)))
            CreateNotes(melody, current);
        foreach (var (i, note) in _notes.Index())
        {
            if (note.Value is { } shown)
            {
                note.SetValue(shown with
                {
                    Highlight = shown.Highlight + ((i < current ? 1 : 0) - shown.Highlight) * FollowFactor,
                });
            }
        }

        foreach (var (i, letter) in _letters.Index())
        {
            letter.Colour = Theme.Colour(
                i < current ? "text-success" : i == current ? "action-primary" : "text-tertiary");
        }
    }

    private void ClearNotes()
    {
        foreach (var note in _notes)
            note.Object.Destroy();
        foreach (var letter in _letters)
            letter.Object.Destroy();
        _notes.Clear();
        _letters.Clear();
    }

    private void CreateNotes(int[] melody, int current)
    {
        ClearNotes();
        foreach (var (i, pitch) in melody.Index())
        {
            MelodyNoteView note = new(new()
            {
                Anchor = new(NoteAnchorX(i, melody.Length), NoteAnchorPositionY(SemitonesToNote(pitch))),
            });
            note.SetValue(new(i, pitch, i < current ? 1 : 0));
            _notes.Add(note);
            var letter = Parts.Label(
                LetterOf(pitch), "Title 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
            _letters.Add(letter);
            _notesContainer.With(note.Object, new("Letter")
            {
                new RectNode
                {
                    Anchor = new(NoteAnchorX(i, melody.Length), 0), Position = new(0, -LetterDistance),
                    SizeDelta = new(36, 28),
                },
                letter,
            });
        }
    }
}

/// <summary>A note head with its stem, and the ledger line of the lowest note.</summary>
internal sealed class MelodyNoteView : ViewModelComponent<MelodyNote?>
{
    /// <summary>From this step on, which is on the middle line, stems point down.</summary>
    private const int StemDownStep = 6;
    private const float Width = 17;
    private const float Height = 13;
    private const float StemLength = 38;

    private readonly RoundedImage _head = new() { Radius = CornerRadius.Capsule };
    private readonly RoundedImage _stem = new();
    private readonly RectNode _stemRect = new();
    private readonly SceneObject _extraStaffLine;

    public MelodyNoteView(RectNode rect)
    {
        _extraStaffLine = new("Extra line")
        {
            Anchored.Middle(30, 1.5f), new RoundedImage { Colour = Theme.Colour("grey/400") },
        };
        rect.SizeDelta = new(Width, Height);
        // The new object becomes this component's Object.
        _ = new SceneObject("Note")
        {
            rect, this, _extraStaffLine, new SceneObject("Stem") { _stemRect, _stem },
            new SceneObject("Head") { new RectNode { SizeDelta = new(Width, Height), Rotation = 18 }, _head },
        };
    }

    protected override void ModelDidUpdate(MelodyNote? note)
    {
        base.ModelDidUpdate(note);
        if (note is null)
            return;
        var step = (int)MelodySheetDisplay.SemitonesToNote(note.Pitch);
        _extraStaffLine.Active = step == 0;
        var direction = step < StemDownStep ? 1 : -1;
        _stemRect.SizeDelta = new(2, StemLength);
        _stemRect.Position = new(direction * (Width / 2 - 1), direction * StemLength / 2);
        _head.Colour = _stem.Colour =
            Colour.Lerp(Theme.Colour("text-primary"), Theme.Colour("icon-success"), Math.Clamp(note.Highlight, 0, 1));
    }
}

/// <summary>The indicator of the current sound. It is green if the pitch is right, more opaque if it is loud, and wider
/// if it wavers.</summary>
internal sealed class DetectedPitchView : ViewModelComponent<DetectedPitch>
{
    /// <summary>The energy at which the indicator has about two thirds of its opacity.</summary>
    private const float EnergyScale = 10000;
    private const float GreenHue = 0.333f;
    private const float CloudSize = 25;

    private readonly RoundedImage _pitchIndicator = new() { Radius = CornerRadius.Capsule };
    private readonly RoundedImage _uncertaintyCloud = new() { Radius = CornerRadius.Capsule };

    private readonly RectNode _cloudRect = new();

    // The new object becomes this component's Object.
    public DetectedPitchView() => _ = new SceneObject("Heard", active: false)
    {
        new RectNode { Anchor = new(0, 0.5f), SizeDelta = new(26, 18) }, this, _pitchIndicator,
        new SceneObject("Cloud") { _cloudRect, _uncertaintyCloud },
    };

    protected override void ModelDidUpdate(DetectedPitch heard)
    {
        base.ModelDidUpdate(heard);
        var loudness = 1 - MathF.Exp(-heard.Energy / EnergyScale);
        var uncertainty = Math.Clamp(heard.StdDev, 0, 1);
        // Green up to an error of 1, and then quickly redder.
        var colour = Colour.FromHsv(Math.Min(MathF.Exp(1 - heard.Error), 1) * GreenHue, 1, 1);
        _pitchIndicator.Colour = colour.WithAlpha(loudness);
        _pitchIndicator.Softness = 5 + 45 * uncertainty;
        _uncertaintyCloud.Colour = colour.WithAlpha(loudness * uncertainty);
        _cloudRect.SizeDelta = new(uncertainty * CloudSize);
    }
}
