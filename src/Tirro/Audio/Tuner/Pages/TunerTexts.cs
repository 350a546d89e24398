/*
 * Holds the hint for each tuner mode and the look of the hint label.
 */
using Modules.Audio.Tuner;
using Orvo.UI;

namespace Tirro.Tune;

/// What the tuner says.
internal static class TunerTexts
{
    /// <summary>
    /// Manual and Automatic share the last text. An unknown mode gets it too, whereas GetModeString
    /// throws for one.
    /// </summary>
    public static string HintOf(TunerMode mode) => mode switch
    {
        TunerMode.Chromatic => "Play any string: its note shows up here",
        TunerMode.Reference => "Turn the peg until your string sounds like this",
        _ => "Pluck the blue string and turn its peg",
    };

    public static void Style(TextLabel hint, bool isActive)
    {
        hint.Colour = ColorStyler.GetColor(isActive ? "tuner-off" : "tuner-idle");
        hint.Weight = isActive ? FontWeight.SemiBold : FontWeight.Medium;
    }
}
