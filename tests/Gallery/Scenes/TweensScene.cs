/*
 * Gives every easing function a row with its name and a ball that runs to and fro, and adds one
 * square that is punched in scale and shaken by turns. Going and Swinging begin their motion in
 * the start step.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>The easing functions side by side, and the types of repetition.</summary>
public static class TweensScene
{
    public static SceneObject Build() => new SceneObject("Tweens")
    {
        new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
        new SceneObject("Swing")
        {
            At(166, 790, 80, 80), new RoundedImage { Radius = 20, Colour = Theme.Colour("c-chord") }, new Swinging(),
        },
    }.With(Enum.GetValues<Ease>().Select((ease, i) => new SceneObject($"{ease}")
    {
        At(0, 16 + i * 38, 412, 36), Text($"{ease}", "Caption 1", 20, 8, null, 90),
        new SceneObject("Ball")
        {
            At(120, 6, 24, 24), new RoundedImage { Radius = 12, Colour = Theme.Colour("accent1") },
            new Going { Ease = ease },
        },
    }));

    private sealed class Going : Behaviour
    {
        public required Ease Ease { get; init; }

        /// <summary>
        /// The target is relative to the ball's own place, 250 to the right: a ball at 120 reaches
        /// 370, inside the row of 412.
        /// </summary>
        protected override void StartStep() =>
            Rect.TweenPosition(Rect.Position + new Vector2(250, 0), 1.5f).Ease(Ease).Repeat(-1, LoopKind.BackAndForth);
    }

    private sealed class Swinging : Behaviour
    {
        protected override void StartStep() => StartRoutine(Swing());

        private IEnumerator<Wait> Swing()
        {
            // Each effect takes 0.6 seconds of its one-second wait, so it has ended 0.4 seconds
            // before the next begins.
            while (true)
            {
                Rect.PunchScale(new(0.3f), 0.6f, 6);
                yield return Wait.Seconds(1);
                Rect.ShakePosition(new(12), 0.6f);
                yield return Wait.Seconds(1);
            }
        }
    }
}
