/*
 * Holds the practice tips and builds the label that shows them. SelectFor drops the tip about
 * several fingers unless at least one chord needs more than one, and Build wires the full list to
 * a TextRandomizer.
 */
using Orvo.Music.Instrument;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Tips for practising chords, shown in random order.</summary>
internal static class PracticeTips
{
    /// <summary>
    /// Named so that the list and the filter in SelectFor share one text.
    /// </summary>
    private const string SeveralFingersTip = "Put all fingers down together, like a stamp.";

    /// <summary>
    /// Keep the texts distinct, since TextRandomizer recognises the latest tip by its text.
    /// </summary>
    private static readonly string[] Tips =
    [
        "Lift your fingers only a little. The shorter the way, the faster the change.",
        "Look at the next chord, not at this one.",
        "Can one finger stay? Let it.",
        "Slow and clean first. Fast comes by itself.",
        "Press close to the metal bar. It takes half the strength.",
        "Fingertips, not finger pads.",
        "Shake out your hand. Tired fingers buzz.",
        SeveralFingersTip,
        "Breathe out on the change.",
        "A buzz is only a message: move a little.",
        "Ten changes in a minute are a fine start.",
    ];

    /// <summary>Returns the tips that fit these chords.</summary>
    public static IReadOnlyList<string> SelectFor(IFretboardFingering instrument, IEnumerable<string> chords) =>
        chords.Any(chord => OfferedChords.CountFingers(instrument, chord) > 1) ? Tips
            : [.. Tips.Where(static tip => tip != SeveralFingersTip)];

    /// <summary>
    /// The label stays empty until the randomizer is enabled. Its Tips can be set later to a list
    /// from SelectFor.
    /// </summary>
    public static TextRandomizer Build(
        string style = "Body 2", HorizontalAlignment align = HorizontalAlignment.Left) => new()
        {
            Tips = Tips, Text = Parts.Label("", style, "text-primary", align, VerticalAlignment.Middle),
        };
}
