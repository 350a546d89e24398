namespace Tirro.UI;

// The parts of the diagram.
public sealed partial class TirroFretboard
{
    // The theme sets these colours, whatever their names say.
    public static Colour White => ColorStyler.GetColor("diagram-light");
    public static Colour LightBlue => ColorStyler.GetColor("fret-marker");
    public static Colour DarkBlue => ColorStyler.GetColor("diagram-dark");

    private Colour StringColour => ColorScheme == FretBoardColorScheme.TirroDark ? DarkBlue : White;

    public FretBoardColorScheme ColorScheme { get; init; }

    /// <summary>The dots of each visible fret, the lowest first.</summary>
    public required IReadOnlyList<FretFingerBalls> FretFingerBallList { get; init; }

    public int MaxFrets => FretFingerBallList.Count;

    // One for each string, from right to left, as in the chord tables.
    public required IReadOnlyList<Graphic> StringGraphicsList { get; init; }
    public required IReadOnlyList<StringMark> StringMarkList { get; init; }
    public IReadOnlyList<TextLabel> BottomStringLabelList { get; init; } = [];

    public IReadOnlyList<Graphic> FretGraphicsList { get; init; } = [];
    public IReadOnlyList<Graphic> DotsGraphicsList { get; init; } = [];

    public required Graphic NutGraphics { get; init; }

    /// <summary>The objects of the strings, which share a parent.</summary>
    public required IReadOnlyList<SceneObject> StringsFromLowToHigh { get; init; }

    /// <summary>The part that rotates for a horizontal diagram.</summary>
    public required RectNode ScalingContainer { get; init; }

    public SceneObject? StringMarks { get; init; }

    /// <summary>The object of the caption, or null if the diagram has none.</summary>
    public SceneObject? CaptionLine { get; init; }
    public TextLabel? Caption { get; init; }
    public ChordBall? ChordBall { get; init; }

    /// <summary>The word "Next" beside the chord, or null if the diagram has none.</summary>
    public SceneObject? NextText { get; init; }
    public SceneObject? FirstFretLabel { get; init; }
    public SceneObject? FirstFretLabelLandscape { get; init; }

    public FretBoardOrientation Orientation { get; private set; }

    /// <summary>Whether open and muted strings are marked.</summary>
    public bool ShowStringMarks { get; set => SetVisibility(ref field, value); } = true;
    public bool ShowChordBall { get; set => SetVisibility(ref field, value); }
    public bool ShowCaption { get; set => SetVisibility(ref field, value); }
    public bool ShowNut { get; set => SetVisibility(ref field, value); } = true;
    public bool ShowNextText { get; set => SetVisibility(ref field, value); }

    /// <summary>Whether dots show the number of the finger.</summary>
    public bool ShowFingerIndex { get; set; }

    /// <summary>Whether dots have the chord's colour instead of white.</summary>
    public bool ColorFingerballs { get; init; }

    public void SetFinger(int stringIndex, int fretIndex, string? label, FingerState state, bool animate)
    {
        if (fretIndex < 1 || fretIndex > FretFingerBallList.Count)
            return;
        var colour = state switch
        {
            FingerState.Normal or FingerState.Highlighted => "diagram-light",
            FingerState.ChordColor when Chord is { Length: > 0 } => $"{char.ToLowerInvariant(Chord[0])}-chord",
            _ => "transparent",
        };
        FretFingerBallList[fretIndex - 1].SetFingerOnOnString(stringIndex, label, colour, animate);
    }

    public void SetChordLabel(string? chordLabel)
    {
        ChordBall?.Chord = chordLabel ?? "";
        ChordBall?.Object.Active = !string.IsNullOrEmpty(chordLabel);
    }

    public void SetCaption(string? caption)
    {
        ShowCaption = !string.IsNullOrEmpty(caption);
        Caption?.Text = caption ?? "";
    }

    public void SetStringLabel(int stringIndex, string? label) => StringMarkList[stringIndex].SetLabel(label);

    public void SetStringMark(int stringIndex, StringMarkState state) => StringMarkList[stringIndex].SetState(state);

    // Played strings look like all others.
    public void StrokeString(int stringIndex, bool stroked) =>
        StringGraphicsList[stringIndex].Colour = StringColour;

    public void SetBottomStringLabel(int stringIndex, string? label) =>
        BottomStringLabelList[stringIndex].Text = ChordNames.GetPrintedName(label ?? "");

    public void SetShowChordBall(bool show) => ShowChordBall = show;

    public void SetShowNut(bool show) => ShowNut = show;

    public void SetFirstFretLabel(string? label)
    {
        FirstFretLabel?.Get<TextLabel>()?.Text = label ?? "";
        FirstFretLabelLandscape?.Get<TextLabel>()?.Text = label ?? "";
    }

    public void Clear(bool animated)
    {
        foreach (var row in FretFingerBallList)
            row.HideAll(animated);
        ChordBall?.Chord = "";
        for (var i = 0; i < StringGraphicsList.Count; i++)
            StrokeString(i, false);
        foreach (var mark in StringMarkList)
            mark.SetState(ShowStringMarks ? StringMarkState.Open : StringMarkState.Hidden);
        SetFirstFretLabel("");
    }

    private void Recolor()
    {
        foreach (var wire in FretGraphicsList)
            wire.Colour = LightBlue;
        foreach (var dot in DotsGraphicsList)
            dot.Colour = DarkBlue;
        foreach (var mark in StringMarkList)
            mark.FreeColor = mark.MutedColor = LightBlue;
        NutGraphics.Colour = StringColour;
    }

    private void SetVisibility(ref bool field, bool value)
    {
        field = value;
        if (_isStarted)
            ShowParts();
    }

    /// <summary>Shows or hides the parts. Without a chord there are no marks for open strings.</summary>
    private void ShowParts()
    {
        ChordBall?.Object.Active = ShowChordBall && ChordBall.Chord.Length > 0;
        NextText?.Active = ShowNextText && Chord is not null;
        StringMarks?.Active = ShowStringMarks && Chord is not null;
        CaptionLine?.Active = ShowCaption;
        NutGraphics.Object.Active = ShowNut;
    }
}
