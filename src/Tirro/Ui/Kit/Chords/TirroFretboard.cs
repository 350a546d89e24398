using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.Model;

namespace Tirro.UI;

using Orvo.Core;

public enum FretBoardOrientation
{
    Vertical,
    Horizontal,
}

public enum FretBoardColorScheme
{
    /// <summary>Light strings, for a dark board.</summary>
    Tirro,
    TirroDark,
}

/// <summary>A chord diagram: the part of the neck, the fingers, and the open strings.</summary>
public sealed partial class TirroFretboard : BasicUIComponent, IFretboardDisplay
{
    private bool _isStarted;

    /// <summary>Whether to mirror the diagram. If null, the learner's setting is used.</summary>
    public IObservable<bool>? IsLeftHanded { get; set; }

    /// <summary>The fingerings. Set them before the first chord.</summary>
    public IFretboardFingering? FretboardFingering { get; set; }

    /// <summary>Receives the drawing commands; this diagram by default.</summary>
    public IFretboardDisplay FretboardDisplay { get; set; }

    /// <summary>The number of the finger to highlight, or 0 for none.</summary>
    public int HighlightedFingerIndex { get; set; }

    public string? Chord { get; private set; }

    public TirroFretboard() => FretboardDisplay = this;

    /// <summary>Shows a chord; null clears the diagram.</summary>
    /// <exception cref="KeyNotFoundException">There is no fingering for the chord.</exception>
    public void SetChord(string? chord, bool animated)
    {
        if (chord == Chord)
            return;
        Chord = chord;
        if (!_isStarted)
            return;
        try
        {
            RefreshStringOrder();
            DisplayChord(chord, animated);
        }
        catch (KeyNotFoundException)
        {
            // Makes sure that the next attempt fails as well.
            Chord = null;
            throw;
        }
    }

    /// <summary>Lets the dots pulse.</summary>
    public void Pulse()
    {
        foreach (var row in FretFingerBallList)
            row.PulseAllVisible();
    }

    public void SetFretboardOrientation(FretBoardOrientation orientation)
    {
        var isHorizontal = orientation switch
        {
            FretBoardOrientation.Vertical => false,
            FretBoardOrientation.Horizontal => true,
            _ => throw new ArgumentOutOfRangeException(nameof(orientation)),
        };
        Orientation = orientation;
        ScalingContainer.Rotation = isHorizontal ? 90 : 0;
        FirstFretLabel?.Active = !isHorizontal;
        FirstFretLabelLandscape?.Active = isHorizontal;
        // Texts stay upright.
        foreach (var child in FretFingerBallList.SelectMany(static row => row.Object.Children))
            child.Rect.Rotation = -ScalingContainer.Rotation;
        foreach (var label in BottomStringLabelList)
            label.Rect.Rotation = -ScalingContainer.Rotation;
    }

    protected override void StartStep()
    {
        IsLeftHanded ??= CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded();
        ShowParts();
        Recolor();
        Clear(false);
        _isStarted = true;
        if (Chord is null || FretboardFingering is null)
            return;
        RefreshStringOrder();
        DisplayChord(Chord, false);
    }

    private void DisplayChord(string? chord, bool animated)
    {
        Clear(animated);
        if (chord is null || FretboardFingering is not { } table)
        {
            ShowParts();
            return;
        }

        var min = int.MaxValue;
        var max = 0;
        for (var i = 0; i < table.StringCount; i++)
        {
            if (table.FretOnStringForChord(chord, i) is >= 0 and var fret)
            {
                min = Math.Min(min, fret);
                max = Math.Max(max, fret);
            }
        }

        // In the chord tables, chords with an open string need no fret above the fourth. All others fit into four
        // frets.
        if (max - min > MaxFrets)
            Log.Warning("Fretboard.DisplayChord (): unable to properly render chord " + chord);
        var offset = max > MaxFrets ? min - 1 : 0;
        FretboardDisplay.SetShowNut(offset < 1);
        FretboardDisplay.SetFirstFretLabel(offset < 1 ? "" : $"{min}");
        // A ukulele has dots on these frets.
        for (var i = 0; i < DotsGraphicsList.Count; i++)
            DotsGraphicsList[i].Object.Active = offset + i + 1 is 5 or 7 or 10 or 12;
        for (var i = 0; i < table.StringCount; i++)
            DisplayString(table, chord, i, offset, animated);
        if (ShowChordBall)
            ChordBall?.Chord = chord;
        ShowParts();
    }

    private void DisplayString(IFretboardFingering table, string chord, int index, int offset, bool animated)
    {
        var fret = table.FretOnStringForChord(chord, index);
        var finger = table.FingerOnStringForChord(chord, index);
        var displayIndex = IsLeftHanded is { Value: true } ? table.StringCount - 1 - index : index;
        FretboardDisplay.SetFinger(
            displayIndex, fret > 0 ? fret - offset : fret, finger > 0 && ShowFingerIndex ? $"{finger}" : null,
            ColorFingerballs ? FingerState.ChordColor
                : finger == HighlightedFingerIndex ? FingerState.Highlighted : FingerState.Normal,
            animated);
        if (ShowStringMarks)
        {
            FretboardDisplay.SetStringMark(displayIndex, fret switch
            {
                < 0 => StringMarkState.Muted,
                0 => StringMarkState.Open,
                _ => StringMarkState.Hidden,
            });
        }

        FretboardDisplay.StrokeString(index, false);
    }

    /// <summary>Reverses the strings for left-handed players.</summary>
    private void RefreshStringOrder()
    {
        var isLeftHanded = IsLeftHanded is { Value: true };
        for (var i = 0; i < StringsFromLowToHigh.Count; i++)
            StringsFromLowToHigh[i].Index = isLeftHanded ? StringsFromLowToHigh.Count - 1 - i : i;
    }
}
