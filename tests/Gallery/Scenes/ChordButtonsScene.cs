/*
 * Shows a set of chord buttons above a settings card with two switches, and writes the last chord
 * pressed into a label. The buttons are built first, but they are filled only when the scene
 * starts, through StartAction.
 */
using Tirro.VideoLessons;
using static Gallery.Parts;

namespace Gallery;

/// <summary>The chords of a song as buttons, and a setting with two switches.</summary>
public static class ChordButtonsScene
{
    public static SceneObject Build()
    {
        TextLabel told = new() { Style = Theme.Text("Body 1"), Colour = Theme.Colour("text-primary") };
        // Both switches receive this one observable and so work on the same setting, which starts
        // as the text "True".
        Observable<string?> preference = new() { Value = bool.TrueString };
        var buttons = ChordButtons.Build(chord => told.Text = $"{chord}, then.");
        return new("Chord buttons")
        {
            new Canvas(), PageFrame.Background(), Text("Chord buttons", "Heading 2", 20, 24),
            new StartAction { OnStart = () => buttons.ShowButtons(["C", "G", "Am", "F", "C", "Dm", "E7", "Bb", "F#m"]) },
            new SceneObject("Song") { At(20, 90, 372, 110), buttons },
            new SceneObject("Told") { At(20, 220, 372, 30), told },
            new SceneObject("Settings")
            {
                At(20, 270, 372, 112), new VerticalGroup { ForceExpand = (true, false) },
                Rows.Card("Chords", ChordButtons.BuildExtendedChordsSwitch(preference),
                    ChordButtons.BuildExtendedChordsSwitch(preference)),
            },
        };
    }
}
