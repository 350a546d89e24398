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

/// <summary>A chord as a diagram: the part of the neck that it needs, where the fingers go, and which strings ring
/// open.</summary>
public sealed partial class TirroFretboard : BasicUIComponent, IFretboardDisplay
{
    private bool _isStarted;

    /// <summary>The learner's own setting, unless the scene has another one.</summary>
    public IObservable<bool>? IsLeftHanded { get; set; }

    /// <summary>Where the chords are. Set it before the first of them.</summary>
    public IFretboardFingering? FretboardFingering { get; set; }

    /// <summary>Gets the drawing; this diagram unless somebody else wants it.</summary>
    public IFretboardDisplay FretboardDisplay { get; set; }

    /// <summary>A finger to stress, by its number.</summary>
    public int HighlightedFingerIndex { get; set; }

    public string? Chord { get; private set; }

    public TirroFretboard() => FretboardDisplay = this;

    /// <exception cref="KeyNotFoundException">The table has no such chord.</exception>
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
            // Asked for again, it fails again.
            Chord = null;
            throw;
        }
    }

    /// <summary>Draws attention to the fingers.</summary>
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
        // What is read stays upright.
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

        var (min, max) = (int.MaxValue, 0);
        for (var i = 0; i < table.StringCount; i++)
        {
            if (table.FretOnStringForChord(chord, i) is >= 0 and var fret)
            {
                min = Math.Min(min, fret);
                max = Math.Max(max, fret);
            }
        }

        if (max - min > MaxFrets)
            Log.Warning("Fretboard.DisplayChord (): unable to properly render chord " + chord);
        var offset = max > MaxFrets ? min - 1 : 0;
        FretboardDisplay.SetShowNut(offset < 1);
        FretboardDisplay.SetFirstFretLabel(offset < 1 ? "" : $"{min}");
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
        var shown = IsLeftHanded is { Value: true } ? table.StringCount - 1 - index : index;
        FretboardDisplay.SetFinger(
            shown, fret > 0 ? fret - offset : fret, finger > 0 && ShowFingerIndex ? $"{finger}" : null,
            ColorFingerballs ? FingerState.ChordColor
                : finger == HighlightedFingerIndex ? FingerState.Highlighted : FingerState.Normal,
            animated);
        if (ShowStringMarks)
        {
            FretboardDisplay.SetStringMark(shown, fret switch
            {
                < 0 => StringMarkState.Muted,
                0 => StringMarkState.Open,
                _ => StringMarkState.Hidden,
            });
        }

        FretboardDisplay.StrokeString(index, false);
    }

    /// <summary>The strings of a left-handed player run the other way.</summary>
    private void RefreshStringOrder()
    {
        var isLeftHanded = IsLeftHanded is { Value: true };
        for (var i = 0; i < StringsFromLowToHigh.Count; i++)
            StringsFromLowToHigh[i].Index = isLeftHanded ? StringsFromLowToHigh.Count - 1 - i : i;
    }
}
