/*
 * Builds one category's card and fills it from the model. The constructor creates all parts, with
 * the badge and the info panel inactive, and Initialize then updates texts, badge and bar whenever
 * the page passes new levels. The card doesn't change the model itself: a click on the badge calls
 * the claim callback with this card. A click elsewhere on the card first tells the page, which
 * closes the other cards' panels, and then opens or closes its own.
 */
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The profile's card for a category, with its level and unclaimed stars. A click explains the
/// category.</summary>
internal sealed class ProfileProgressCategoryDisplay
{
    /// <summary>
    /// The page uses this as the preferred height of a row of two cards.
    /// </summary>
    public const float Height = 136;

    /// <summary>
    /// Shared by the card, its focus ring, its hover shade and the info panel, so that their
    /// corners coincide.
    /// </summary>
    private const float Radius = 20;

    private readonly TextLabel _level;
    private readonly TextLabel _unclaimedStars;
    private readonly TextLabel _earnedStars = Parts.Label("", "Caption 2");
    private readonly ProgressBar _bar;
    private readonly SceneObject _badge;
    private readonly SceneObject _infoPanel;
    private readonly SimpleAnimator _infoAnimation;

    public ProfileProgressCategoryDisplay(
        ProgressionUIConfig config, Action<ProfileProgressCategoryDisplay> claim,
        Action<ProfileProgressCategoryDisplay> onOpening)
    {
        // Must be set before the info panel is built, since Describe reads it there.
        Category = config.Category;
        _level = Parts.Label("", "Title 2", config.BarColorId, HorizontalAlignment.Right);
        _unclaimedStars = Parts.Label(
            "", "Button 2", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
        var bar = Progress.Bar(Anchored.Bottom(8, 15, 14), 0, config.BarColorId);
        _bar = bar.GetOrAdd<ProgressBar>();
        _badge = new("Take the stars", active: false)
        {
            Anchored.TopRight(10, 10, 48, 32),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
            new Button { Clicked = { () => claim(this) } }, new FocusRing(), new HoverShade(),
            Parts.Icon("star-filled", Anchored.Left(8, 16, 16), "text-primary"),
            new SceneObject("Count") { Anchored.Inside(24, 0, 6, 0), _unclaimedStars },
        };
        // Fills the card, so that the explanation takes the place of the other parts while it is
        // open.
        _infoPanel = new("Info", active: false)
        {
            RectNode.Fill(), new Group(),
            new RoundedImage { Radius = Radius, Colour = Theme.Colour(config.LevelBgColorId) },
            Parts.Text(Describe(Category), "Body 2", RectNode.Fill(14), "text-primary",
                vertical: VerticalAlignment.Middle),
        };
        _infoAnimation = _infoPanel.Fade(0.25f, 0.15f);
        Object = new(config.Name)
        {
            new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("1") }, new FocusRing { Radius = Radius },
            new HoverShade { Radius = Radius }, new Button { Clicked = { () => AnimateInfoPanelOpen(onOpening) } },
            new SceneObject("Tile")
            {
                Anchored.TopLeft(14, 14, 44, 44),
                new RoundedImage { Radius = 14, Colour = Theme.Colour(config.LevelBgColorId) },
                Parts.Icon(config.Icon, Anchored.Middle(26, 26), config.BarColorId),
            },
            Parts.Icon("info", Anchored.TopRight(15, 15, 18, 18), "grey/400"),
            Parts.Text(config.Name, "Title 2", Anchored.TopLeft(14, 68, 90, 22)),
            new SceneObject("Level") { Anchored.TopRight(14, 68, 80, 22), _level },
            new SceneObject("Earned") { Anchored.TopLeft(14, 90, 150, 20), _earnedStars }, bar, _badge, _infoPanel,
        };
    }

    public ProgressionCategory Category { get; }

    public SceneObject Object { get; }

    /// <summary>The badge from which claimed stars fly.</summary>
    public RectNode Badge => _badge.Rect;

    public void Initialize(CategoryLevelData levels)
    {
        var level = levels[Category];
        _level.Text = $"LVL {level.Reached}";
        // The first level is given, so it brings no star.
        _earnedStars.Text = $"Level stars: {Math.Max(0, level.Claimed - 1)}";
        _unclaimedStars.Text = $"{level.Unclaimed}";
        // Widens the badge by 10 for each digit: "7" gives 48, the width set in the constructor,
        // and "12" gives 58.
        _badge.Rect.Width = 38 + 10 * _unclaimedStars.Text.Length;
        // The result is a fraction, so 0.25 fills the bar to 25. Without a manager it is null, and
        // the bar stays empty.
        var part = ProgressionManager.Instance?.GetCurrentLevelCompletedPercentage(Category, level.Reached);
        _bar.Progress = 100 * (part ?? 0);
        _badge.PulseWhile(level.Unclaimed > 0, 1.15f, 0.8f);
    }

    /// <summary>
    /// The panel is deactivated when the fade has ended, because it would otherwise vanish at once.
    /// Until then it still counts as active.
    /// </summary>
    public void CloseInfoPanel() => _infoAnimation.Disappear(() => _infoPanel.Active = false);

    private void AnimateInfoPanelOpen(Action<ProfileProgressCategoryDisplay> onOpening)
    {
        // Called for a closing click too, which does no harm to this card, since the page leaves
        // it out.
        onOpening(this);
        if (_infoPanel.Active)
            CloseInfoPanel();
        else
            OpenInfoPanel();
    }

    private void OpenInfoPanel()
    {
        // The panel has to be active before its animation can be seen.
        _infoPanel.Active = true;
        _infoAnimation.Appear();
    }

    /// <summary>
    /// The last case serves the songs category and would also catch a category added later, so a
    /// new one needs its own text here.
    /// </summary>
    private static string Describe(ProgressionCategory category) => category switch
    {
        ProgressionCategory.Chords => "Chord practice, chord minutes and quizzes bring you on here.",
        ProgressionCategory.Routine => "Tuning, lessons and coming back each week bring you on here.",
        ProgressionCategory.Skill => "Strumming, the tempo trainer and jams bring you on here.",
        _ => "The songs that you play bring you on here.",
    };
}
