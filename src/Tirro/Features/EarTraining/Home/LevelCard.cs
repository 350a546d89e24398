/*
 * Shows a level as a whole number with a title, and its fraction as a bar between the badges of
 * the current and the next level. Show is the entry point: it sets the first level directly and
 * sends later changes to UpdateLevelProgress, which animates the bar. If the whole number has
 * grown, CelebrateLevel follows. Both paths end in UpdateLevelImmediate, which puts the card back
 * into its resting state for the exact level.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Shows the learner's level, and celebrates a new one.</summary>
internal sealed class LevelCard : Behaviour
{
    private const float Height = 168;
    private const float BadgeSize = 36;
    private const float BarLeft = 64;
    /// <summary>
    /// The space above and below the bar that centres it in a row as high as the badges.
    /// </summary>
    private const float BarTop = (BadgeSize - Progress.Height) / 2;

    /// <summary>How far the new part of the bar glows at first.</summary>
    private const float InitialGlow = 16;

    /// <summary>
    /// The title of level 1 is at index 0.
    /// </summary>
    private static readonly string[] LevelTitles =
    [
        "Open ear", "Curious listener", "Tune spotter", "Keen listener", "Bass finder", "Chord hunter", "Harmony scout",
        "Fine ear", "Walking radio", "Golden ear",
    ];

    private readonly TextLabel _levelText = Parts.Label("", "Heading 2", "white/default");
    private readonly TextLabel _progressText = Parts.Label("", "Body 2", "white/default");

    private readonly TextLabel _currentLevelBadge = BuildNumberLabel("yellow/700");
    private readonly TextLabel _nextLevelBadge = BuildNumberLabel("white/default");
    private readonly TextLabel _transitionText = BuildNumberLabel("yellow/700");
    private readonly TextLabel _levelUpText = BuildNumberLabel("yellow/700", "Number 1");

    /// <summary>
    /// The yellow-badge side of the bar is drawn by two layers. This one covers the advancement
    /// below it, so only the newly gained part of the rainbow can be seen between their ends.
    /// </summary>
    private readonly RectNode _progressBarFill = new();
    private readonly RectNode _progressBarAdvancement = new();
    /// <summary>
    /// Starts in the same place as the badge of the next level, and is kept in a field because the
    /// celebration moves and scales it.
    /// </summary>
    private readonly RectNode _transitionRect = Anchored.Right(20, BadgeSize, BadgeSize);
    private readonly RoundedImage _rainbow = new() { Radius = CornerRadius.Capsule, Colour = Colour.White };
    private readonly SceneObject _transitionBadge;
    private readonly SceneObject _earPicture;
    private readonly SceneObject _levelUpBadge;
    private readonly SceneObject _nextBadge;
    private readonly ParticleBurst _confetti = new() { Direction = 90, Spread = 120, Speed = 700 };

    /// <summary>The level that was shown last, or -1 before the first.</summary>
    private float _prevLevel = -1;

    public LevelCard()
    {
        _confetti.Colours.AddRange(
            ((string[])["accent1", "green/sprout", "blue/300", "coral/pink"]).Select(static key => Theme.Colour(key)));
        _earPicture = new("Picture")
        {
            Anchored.TopRight(22, 18, 88, 88), new Group(), new RoundedImage { Radius = CornerRadius.Capsule },
            Parts.Icon("ear", Anchored.Middle(44, 44), "violet/400"),
        };
        // Lies exactly over the ear picture and starts at alpha 0, so that the celebration can
        // fade from one to the other.
        _levelUpBadge = new("Level up", active: false)
        {
            Anchored.TopRight(22, 18, 88, 88), new Group { Alpha = 0 },
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
            new SceneObject("Level") { RectNode.Fill(), _levelUpText },
        };
        _transitionBadge = new("Flying badge", active: false)
        {
            _transitionRect, new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
            new SceneObject("Level") { RectNode.Fill(), _transitionText },
        };
        _nextBadge = BuildBadge(Anchored.Right(20, BadgeSize, BadgeSize), _nextLevelBadge, "violet/400");
        // The new object becomes this component's Object.
        _ = new SceneObject("Your ear")
        {
            new LayoutElement { Preferred = new(-1, Height) }, this,
            new RoundedImage
            {
                Radius = 24, Gradient = Theme.Gradient("skill gradient"), Shadow = Theme.Elevation("2"),
            },
            new SceneObject("Ornament")
            {
                RectNode.Fill(), new Mask { Radius = 24 },
                new SceneObject("Waves") { Anchored.TopRight(66, 62, 0, 0) }.With(Parts.Waves(34, 1.5f, 4, 0.16f)),
            },
            Parts.Text("Your ear", "Overline", Anchored.TopLeft(20, 24, 200, 16), "white/default"),
            new SceneObject("Level") { Anchored.Inside(20, 44, 116, 0), _levelText },
            new SceneObject("Progress") { Anchored.Inside(20, 78, 116, 0), _progressText }, _earPicture, _levelUpBadge,
            new SceneObject("Progress to the next level")
            {
                Anchored.Bottom(BadgeSize, 16),
                new SceneObject("Bar")
                {
                    Anchored.Inside(BarLeft, BarTop, BarLeft, BarTop), new Mask { Radius = 4 },
                    new RoundedImage { Radius = CornerRadius.Capsule, Colour = Colour.White.WithAlpha(0.25f) },
                    new SceneObject("New") { _progressBarAdvancement, _rainbow },
                    new SceneObject("Done")
                    {
                        _progressBarFill,
                        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
                    },
                },
                BuildBadge(Anchored.Left(20, BadgeSize, BadgeSize), _currentLevelBadge, "accent1"),
                _nextBadge, _transitionBadge,
            },
            new SceneObject("Confetti") { RectNode.Fill(), _confetti },
        };
    }

    /// <summary>The highest level, which is reached when the learner knows all topics.</summary>
    public int MaxLevel { get; set; } = int.MaxValue;

    /// <summary>
    /// A level that differs by no more than 0.00001 from the last one is ignored, so repeated
    /// updates of the page don't start an animation.
    /// </summary>
    public void Show(float level)
    {
        Log.Message($"UpdateLevelProgress: {_prevLevel} -> {level}");
        if (_prevLevel < 0)
            UpdateLevelImmediate(level);
        else if (MathF.Abs(level - _prevLevel) > 1e-5f)
            UpdateLevelProgress(level);
    }

    /// <summary>Shows a level without an animation.</summary>
    public void UpdateLevelImmediate(float level)
    {
        // The cast cuts off the fraction: 3.25 gives level 3 and a progress of 0.25.
        var reached = (int)level;
        // At the highest level the fraction is 0, which would show an empty bar, so the bar is set
        // to full instead.
        var progress = reached < MaxLevel ? level - reached : 1;
        _currentLevelBadge.Text = $"{reached}";
        ShowNextLevel(reached + 1);
        Fill(_progressBarFill, progress);
        Fill(_progressBarAdvancement, progress);
        _levelText.Text = GetTitle(reached);
        // Only the highest level gives exactly 1, because a fraction that is left after the cast
        // stays below it. The cases are tried from top to bottom, so 0.25 passes the first two and
        // gives "On the way".
        _progressText.Text = progress switch
        {
            1 => "You know every topic",
            < 0.05f => "A fresh start",
            < 0.4f => $"On the way to level {reached + 1}",
            < 0.7f => $"Half way to level {reached + 1}",
            _ => $"Level {reached + 1} is near",
        };
        // From now on Show animates, starting from this level.
        _prevLevel = level;
    }

    private static TextLabel BuildNumberLabel(string colour, string style = "Title 1") =>
        Parts.Label("", style, colour, HorizontalAlignment.Center, VerticalAlignment.Middle);

    /// <summary>
    /// An index outside the list gives null rather than an exception, so level 11, for example, is
    /// called "Level 11".
    /// </summary>
    private static string GetTitle(int level) => LevelTitles.ElementAtOrDefault(level - 1) ?? $"Level {level}";

    private static SceneObject BuildBadge(RectNode rect, TextLabel level, string colour) => new("Badge")
    {
        rect,
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour), Border = 3,
            BorderColour = Colour.White.WithAlpha(0.9f),
        },
        new SceneObject("Level") { RectNode.Fill(), level },
    };

    private void ShowNextLevel(int level)
    {
        _nextLevelBadge.Text = $"{level}";
        // There is nothing after the highest level, so its badge is hidden.
        _nextBadge.Active = level <= MaxLevel;
    }

    private static void Fill(RectNode bar, float share)
    {
        bar.AnchorMin = Vector2.Zero;
        // The width is a share of the parent, and the zero offsets below keep it so when the card
        // is resized. A share of 0.25 fills the left quarter.
        bar.AnchorMax = new(share, 1);
        bar.SetOffsets(Vector2.Zero, Vector2.Zero);
    }

    /// <summary>Animates the bar. The new part glows for a moment.</summary>
    private void UpdateLevelProgress(float level)
    {
        var before = (int)_prevLevel;
        var now = (int)level;
        // The progress is measured from the old whole level, since the bar still shows that one.
        // From 2.6 to 3.2 it is 1.2, cut to 1, so the bar fills to its end before level 3 is
        // celebrated. From 3.2 down to 2.8 it is cut to 0, and the bar empties before the new
        // level is shown.
        var progress = Math.Clamp(level - before, 0, 1);
        // Set before the animation starts, so that a call of Show with the same level in the
        // meantime doesn't start it again.
        _prevLevel = level;
        Fill(_progressBarAdvancement, progress);
        // Used only to call ShowRainbow repeatedly until 1.5, when the solid bar starts to cover
        // the rainbow.
        this.TweenFloat(static () => 0, ShowRainbow, 1, 1.5f);
        _rainbow.Softness = InitialGlow;
        Sequence filling = new(this);
        // The glow fades between 1 and 1.5, so the edge is sharp by the time the solid bar moves.
        filling.Insert(1,
            _rainbow.TweenFloat(() => _rainbow.Softness, now => _rainbow.Softness = now, 0, 0.5f).Ease(Ease.OutCubic));
        filling.Insert(1.5f, _progressBarFill.TweenAnchorMax(new(progress, 1), 0.5f).Ease(Ease.OutCubic));
        filling.Call(() =>
        {
            // The texts and badges keep the old level until this point. A jump over several
            // levels, such as from 2.6 to 4.1, is celebrated once, with the last of them.
            if (now > before)
                CelebrateLevel(now, level);
            else
                UpdateLevelImmediate(level);
        });
    }

    /// <summary>Shows the new part of the bar in colours that change with time. The progress of the animation doesn't
    /// matter.</summary>
    private void ShowRainbow(float part)
    {
        const int colours = 6;
        var time = (float)Stage.Running.Clock.Time * 0.5f;
        // Spreads six stops evenly from 0 to 1 and shifts their hues by the time. At a time of 0.3
        // they are 0.3, 0.5, 0.7, 0.9, 0.1 and 0.3. The remainder keeps each hue below 1, and the
        // first and last are alike because hues run in a circle.
        _rainbow.Gradient = new(0, [.. Enumerable.Range(0, colours).Select(i =>
        {
            var at = (float)i / (colours - 1);
            return new Gradient.Stop(at, Colour.FromHsv((at + time) % 1, 0.5f, 1));
        })]);
    }

    /// <summary>Celebrates a new level: its badge flies in an arc to where the badge of the current level is.</summary>
    private void CelebrateLevel(int level, float exactLevel)
    {
        const float arc = 60;
        _levelText.Text = "Level Up!";
        _progressText.Text = GetTitle(level);
        _levelUpText.Text = _transitionText.Text = $"{level}";
        // The flying badge starts on top of this one, which therefore already has the following
        // number when it is uncovered.
        ShowNextLevel(level + 1);
        _transitionBadge.Active = _levelUpBadge.Active = true;
        // An earlier celebration leaves the badge on the left at its normal size, so both are set
        // back to the start.
        _transitionRect.Position = new(-20, 0);
        _transitionRect.Scale = new(1.5f);
        _confetti.Play();
        // Takes off the badge and the margins of 20 on both sides. On a card 340 wide the distance
        // is 264, and the badge moves from -20 to -284. The width is read here rather than in the
        // constructor, since it depends on the layout.
        var distance = Object.Rect.Width - BadgeSize - 40;
        var art = _earPicture.GetOrAdd<Group>();
        var badge = _levelUpBadge.GetOrAdd<Group>();
        Sequence celebration = new(this);
        celebration.Insert(0, _transitionRect.TweenScale(1, 0.5f).Ease(Ease.OutBack));
        // The sine is 0 at both ends and 1 in the middle, so the badge leaves and lands at the
        // height of the row and rises by 60 half way.
        celebration.Insert(1, _transitionRect.TweenFloat(static () => 0, part => _transitionRect.Position =
            new(-20 - distance * part, MathF.Sin(MathF.PI * part) * arc), 1, 0.5f).Ease(Ease.OutCubic));
        celebration.Insert(1, art.TweenAlpha(0, 0.5f));
        celebration.Insert(1, badge.TweenAlpha(1, 0.5f));
        celebration.Insert(1, _levelUpBadge.Rect.TweenScale(1.2f, 1).Ease(Ease.OutBack));
        // Returns to a scale of 1, so that the next celebration starts from the same size.
        celebration.Insert(2, _levelUpBadge.Rect.TweenScale(1, 1).Ease(Ease.OutBack));
        // The flying badge has landed by now. Hiding it and writing the same number to the badge
        // below happen together, so the exchange isn't noticeable. The update also replaces the
        // "Level Up!" text and sets the bar to the fraction of the new level.
        celebration.CallAt(3, () =>
        {
            _transitionBadge.Active = false;
            UpdateLevelImmediate(exactLevel);
        });
        celebration.Insert(3, art.TweenAlpha(1, 0.5f));
        celebration.Insert(3, badge.TweenAlpha(0, 0.5f));
        // Waits until the fade that starts at 3 has ended, since hiding the badge earlier would
        // cut it off.
        celebration.CallAt(3.5f, () => _levelUpBadge.Active = false);
    }
}
