/*
 * Animates a strumming pattern by the clock alone. Build makes the row of strokes, four strings
 * and a hand, and gives them to a Player behaviour. In each step Player advances its time, works
 * out the current stroke from it, and updates the row, the slider and the hand. The tempo slider
 * changes only the speed at which that time passes.
 */
using Orvo.Music.Strum;
using Tirro.Practice;
using static Gallery.Parts;

namespace Gallery;

/// <summary>A strumming pattern without sound. Its strokes are highlighted, and the hand moves over the
/// strings.</summary>
public static class StrummingScene
{
    /// <summary>
    /// In seconds at speed 1. Two strokes take 0.8 seconds, which is one beat at the original tempo
    /// of 75 given to the slider.
    /// </summary>
    private const float StrokeTime = 0.4f;

    /// <summary>
    /// One character is one stroke, and a dash is a stroke without a hit that still takes its time.
    /// The eight characters last 3.2 seconds at speed 1.
    /// </summary>
    private static readonly StrummingPattern Island = new(
        "D-DU-UXU".Select(static stroke => new Stroke(stroke switch
        {
            'D' => StrokeType.Downstroke,
            'U' => StrokeType.Upstroke,
            'X' => StrokeType.Muted,
            _ => StrokeType.None,
        }, 1)), 4, "Island strum");

    public static SceneObject Build()
    {
        var row = StrumRow.Build(At(20, 84, 372, StrumRow.Height), out var slider);
        // The strings are 40 apart, at 112, 152, 192 and 232.
        StringShaker[] strings = [.. Enumerable.Range(0, 4).Select(static i => String(112 + i * 40))];
        RectNode hand = At(190, 40, 160, 160), tip = Anchored.TopLeft(96, 150, 2, 2);
        Player player = new(row, slider);
        StrumTempoSlider tempo = new(part => player.Speed = part) { OriginalTempo = 75 };
        // The hand is set after Player is made, because Build needs Player first for the tempo
        // callback. Player accepts a missing hand.
        StrummingHand strummer = player.Hand =
            new() { Hand = hand, Tip = tip, Strings = strings, YDeltaUp = 50, YDeltaDown = -110 };
        return new("Strumming")
        {
            new Canvas(), PageFrame.Background(), Text(Island.Title, "Heading 2", 20, 24), row.Object,
            new SceneObject("Speed") { At(20, 620, 372, 44), tempo.Object },
            new SceneObject("Wood")
            {
                At(20, 246, 372, 344), new Mask { Radius = 24 },
                new RoundedImage { Radius = 24, Gradient = Theme.Gradient("tonewood") }, strummer,
                player,
            }.With(strings.Select(static shaker => shaker.Object)).With(
                new SceneObject("Hand")
                {
                    hand, new Icon { Shape = Theme.Icon("strumming-hand") }, new SceneObject("Tip") { tip },
                }),
        };
    }

    private static StringShaker String(float y)
    {
        RoundedImage look = new() { Colour = Theme.Colour("white/default") };
        StringShaker shaker = new()
        {
            Image = look, Highlight = true, HighlightColor = Theme.Colour("yellow/300"), HighlightFalloffDistance = 2,
        };
        // The new object isn't kept here, as Build reaches it through the shaker's Object.
        _ = new SceneObject("String") { Anchored.Top(3, y), look, shaker };
        return shaker;
    }

    private sealed class Player(StrumIndicator row, StrummingSliderMover slider) : Behaviour
    {
        private float _time;
        /// <summary>
        /// No stroke has this place, so the first step already counts as a change and shows stroke
        /// 0.
        /// </summary>
        private int _place = -1;

        public StrummingHand? Hand { get; set; }

        public float Speed { get; set; } = 1;

        protected override void StartStep() => row.Init(Island);

        protected override void UpdateStep()
        {
            // Speed scales only the time that is added, so a new tempo doesn't make the pattern
            // jump.
            _time += Stage.Running.Clock.Delta * Speed;
            // At 3.5 seconds, 3.5 / 0.4 is 8.75, so the place is 8 % 8 = 0, in the second round.
            var place = (int)(_time / StrokeTime) % Island.Strokes.Count;
            if (place != _place)
            {
                _place = place;
                row.UpdatePosition(place);
                Hand?.Stroke(place);
            }

            // Unlike the place, this keeps the fraction, so the slider glides: 8.75 gives 0.75 /
            // 8, about 0.09 of the row.
            slider.SetProgress(_time / StrokeTime % Island.Strokes.Count / Island.Strokes.Count);
            // Passes how far the current stroke has come, from 0 up to 1. The row has to be
            // updated first, because the type of the stroke is read from it.
            Hand?.Tick(_time / StrokeTime % 1, row.CurrentStrumType);
        }
    }
}
