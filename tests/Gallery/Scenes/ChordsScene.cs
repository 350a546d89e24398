/*
 * Lays out a row of chord balls, a large and a small fretboard, and three buttons that act on the
 * boards. The chord table is read from disk and given to both boards before any chord is set. The
 * boards also share one left-handed observable, while the ball called name is tied to the large
 * board alone. The local functions at the end of Build capture these objects and are the callbacks
 * of the balls and buttons.
 */
using Orvo.Music.Instrument;
using static Gallery.Parts;

namespace Gallery;

/// <summary>Chord balls and diagrams. A tap on a ball shows its chord; the buttons rotate and mirror the
/// diagrams.</summary>
public static class ChordsScene
{
    /// <summary>
    /// The last entry is no chord name: it gets a ball like the others, but Show ignores a tap on
    /// it.
    /// </summary>
    private static readonly string[] Chords = ["C", "Am", "F#m", "Gmaj7", "G#dim7", "C#m", "3"];

    public static SceneObject Build()
    {
        Observable<bool> isLeftHanded = new();
        StringInstrumentDefinition table = new();
        table.Init(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "content", "music", "chords-standard.xml")));
        var name = ChordBalls.Build(At(36, 176, 56, 56));
        var large = Fretboards.Build(
            FretboardMeasures.PlayAlong, withNames: true, name, isLeftHanded: isLeftHanded);
        var small = Fretboards.Build(FretboardMeasures.Next, isLeftHanded: isLeftHanded);
        large.FretboardFingering = small.FretboardFingering = table;
        SceneObject balls = new("Balls") { At(20, 90, 372, 60), new HorizontalGroup { Spacing = 8 } };
        foreach (var chord in Chords)
            balls.Add(Choice(chord));
        // The literal holds four letters, so the table may have at most four strings; a fifth
        // would index past its end.
        for (var i = 0; i < table.StringCount; i++)
            large.SetBottomStringLabel(i, $"{"AECG"[i]}");
        large.SetChord("Am", false);
        small.SetChord("C#m", false);
        return new("Chords")
        {
            new Canvas(), PageFrame.Background(), Text("Chords", "Heading 2", 20, 24), balls, name,
            new SceneObject("Now") { At(36, 240, 220, 270), large },
            new SceneObject("Next") { At(276, 330, 110, 130), small },
            Buttons.Secondary("Upright or lying", Turn, At(20, 640, 372, Buttons.Height)),
            Buttons.Secondary("Other hand", ChangeHands, At(20, 704, 372, Buttons.Height)),
            Buttons.Secondary("Pulse", Pulse, At(20, 768, 372, Buttons.Height)),
        };

        SceneObject Choice(string chord)
        {
            var ball = ChordBalls.Build(Anchored.Middle(46, 46), chord);
            ball.Object.Add(new LayoutElement { Preferred = new(46) });
            ball.Object.Add(new Button { Clicked = { () => Show(chord) } });
            return ball.Object;
        }

        void Show(string chord)
        {
            // Testing the first character keeps "3" away from the large board, while "C#m" passes.
            if (char.IsLetter(chord[0]))
                large.SetChord(chord, true);
        }

        void Turn()
        {
            // Each board is flipped from its own current orientation, so boards that differ would
            // stay different.
            foreach (var board in new[] { large, small })
            {
                board.SetFretboardOrientation(
                    board.Orientation == FretBoardOrientation.Vertical
                        ? FretBoardOrientation.Horizontal
                        : FretBoardOrientation.Vertical);
            }
        }

        void ChangeHands()
        {
            isLeftHanded.Value = !isLeftHanded.Value;
            // The chord has to be read before the board is cleared. Setting it again after the
            // hand has changed puts the same chord back on the large board; the small one gets
            // only the change of the observable.
            var chord = large.Chord;
            large.SetChord(null, false);
            large.SetChord(chord, true);
        }

        void Pulse()
        {
            large.Pulse();
            name?.Pulsate();
        }
    }
}
