/*
 * Draws the home card whose rings show level and progress in four categories, and opens the
 * profile when it is selected. Render compares the current levels with those saved in the
 * preferences: if there are any, each Meter animates from them, otherwise it shows the new state
 * at once. Render then saves the new state as the next starting point. Meters, saved values and
 * preference keys share the index of Categories.
 */
using Modules.Audio;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

[GenerateJson("progression_widget")]
internal sealed partial record ProgressionWidgetItem() : CardItem;

/// <summary>Home's card with a ring for each category. The rings start at what the learner saw last, and fill from
/// there.</summary>
public sealed class ProgressionWidgetRenderer : ContentItemRenderer, ISizeListener
{
    public const float Height = 132;

    private const string PrefKeyPrefix = "ProgressionWidget_";
    /// <summary>How long a ring is filled, in seconds.</summary>
    private const float AnimationDuration = 0.8f;
    /// <summary>
    /// The level text begins at 64 + 6 = 70 and the name at 64 + 22 = 86, so both follow a change
    /// of this size, but Height doesn't.
    /// </summary>
    private const float RingSize = 64;

    /// <summary>From this height on the card has a title.</summary>
    private const float TitledHeight = 170;

    /// <summary>The maximum number of levels that are animated one by one. On a new device there can be many.</summary>
    private const int MaxAnimatedLevels = 3;

    /// <summary>
    /// The position is also the ring's number in the preference keys. After a reordering, saved
    /// values would be read for another category, since LoadSavedState compares only the count.
    /// </summary>
    private static readonly ProgressionCategory[] Categories =
        [ProgressionCategory.Chords, ProgressionCategory.Skill, ProgressionCategory.Songs, ProgressionCategory.Routine];

    private readonly Meter[] _meters = [.. Categories.Select(static category => new Meter(category))];
    private readonly SceneObject _title = Parts.Text("Your levels", "Title 1", Anchored.Inside(20, 18, 20, 0));
    private readonly RectNode _rings =
        new() { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f), SizeDelta = new(0, Height) };

    private ProgressionWidgetRenderer() { }

    private static Preferences Preferences => Stage.Running.Preferences;

    public static SceneObject Build()
    {
        ProgressionWidgetRenderer widget = new();
        return CardBackground.Build("Levels", Anchored.Top(Height), Cards.Radius, widget, Select,
            new SceneObject("Meters")
            {
                widget._rings, new HorizontalGroup { Padding = new(10, 16), ForceExpand = (true, true) },
            }.With(widget._meters.Select(static meter => meter.Object))).With(widget._title);
    }

    public void SizeChanged()
    {
        // The rings keep their height around the card's centre, and move down by 14 to make room
        // for the title.
        _title.Active = Rect.Height >= TitledHeight;
        _rings.Position = new(0, _title.Active ? -14 : 0);
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // Nothing is saved either, so the next render still starts from the older state.
        if (ProgressionManager.Instance is not { } manager)
            return;
        var levels = Progression.ProgressionData.Value.CategoryLevelData;
        // This has to be read before SaveCurrentState overwrites it, or there would be no change
        // to animate.
        var saved = LoadSavedState();
        var current = Categories.Select(category => levels[category].Reached).Select((level, i) =>
            (Fill: manager.GetCurrentLevelCompletedPercentage(Categories[i], level), Level: level)).ToArray();
        for (var i = 0; i < _meters.Length; i++)
        {
            var (fill, level) = current[i];
            var hasUnclaimed = manager.GetUnclaimedLevelAmount(Categories[i]) > 0;
            if (saved is not null)
                _meters[i].AnimateToCurrentState(saved[i].Fill, saved[i].Level, fill, level, hasUnclaimed);
            else
                _meters[i].Show(fill, level, hasUnclaimed);
        }

        // The state is saved while the rings still move, so an animation that is cut short isn't
        // repeated later.
        SaveCurrentState(current);
    }

    /// <summary>Returns the state that was shown last on this device, or null if there is none.</summary>
    private static (float Fill, int Level)[]? LoadSavedState() =>
        Preferences.GetInt(PrefKeyPrefix + "Count") != Categories.Length ? null
            :
            [
                .. Categories.Select(static (_, i) =>
                    (Preferences.GetFloat(GetFillKey(i)), Preferences.GetInt(GetLevelKey(i)))),
            ];

    private static void SaveCurrentState((float Fill, int Level)[] rings)
    {
        foreach (var (i, (fill, level)) in rings.Index())
        {
            Preferences.Set(GetFillKey(i), fill);
            Preferences.Set(GetLevelKey(i), level);
        }

        // The count is written last, so LoadSavedState finds no state until the first save is
        // complete.
        Preferences.Set(PrefKeyPrefix + "Count", rings.Length);
    }

    private static string GetFillKey(int ring) => $"{PrefKeyPrefix}Fill_{ring}";

    private static string GetLevelKey(int ring) => $"{PrefKeyPrefix}Level_{ring}";

    private static void Select()
    {
        HomePageAnalytics.OnProgressionWidgetSelected();
        RouterSingleton.PushUrl("profile/");
    }

    /// <summary>The ring of a category, with its level and star.</summary>
    private sealed class Meter
    {
        private readonly TextLabel _level = Parts.Label("", "Overline", "text-primary", HorizontalAlignment.Center);
        private readonly Ring _ring;
        private readonly SceneObject _star = Parts.Icon("star-filled", Anchored.Middle(18, 18, 24, 24), "accent1");
        /// <summary>
        /// The state that was last asked for, even if the ring is still on its way there; null
        /// before the first.
        /// </summary>
        private (float Fill, int Level)? _target;
        private bool _hasUnclaimed;
        private bool _isLevellingUp;

        public Meter(ProgressionCategory category)
        {
            // This throws if ProgressionUIConfig.All has no entry for the category, so a new ring
            // needs one there.
            var config = ProgressionUIConfig.All.First(config => config.Category == category);
            _ring = new() { Thickness = 7, Colour = Theme.Colour(config.BarColorId) };
            Object = new(config.Name)
            {
                new SceneObject("Ring")
                {
                    new RectNode { Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), SizeDelta = new(RingSize) },
                    new Ring { Thickness = 7, Colour = Theme.Colour("bar-track") },
                    new SceneObject("Done") { RectNode.Fill(), _ring },
                    Parts.Icon(config.Icon, Anchored.Middle(24, 24), config.BarColorId), _star,
                },
                new SceneObject("Level") { Anchored.Top(16, RingSize + 6), _level },
                Parts.Text(config.Name, "Caption 2", Anchored.Top(18, RingSize + 22), null, HorizontalAlignment.Center),
            };
        }

        public SceneObject Object { get; }

        public void Show(float fill, int level, bool hasUnclaimed)
        {
            _target = (fill, level);
            _hasUnclaimed = hasUnclaimed;
            Show(fill, level);
            SetupPulsatingStars();
        }

        /// <summary>Animates the ring to its new state, unless it is moving there already. The star appears at the
        /// end.</summary>
        public void AnimateToCurrentState(float oldFill, int oldLevel, float fill, int level, bool hasUnclaimed)
        {
            // This is also true once the ring has arrived. A repeated render then only updates the
            // star. Its old state is already the new one, so a restart would skip the rest of the
            // filling.
            var isAnimating = _target == (fill, level);
            _target = (fill, level);
            _hasUnclaimed = hasUnclaimed;
            if (!isAnimating)
                AnimateRing(oldFill, oldLevel, fill, level);
            // During a level-up the star is left to the end of the sequence, which reads
            // _hasUnclaimed only then and so uses the latest value.
            if (!_isLevellingUp)
                SetupPulsatingStars();
        }

        private void Show(float fill, int level)
        {
            _ring.Amount = fill;
            _level.Text = $"LEVEL {level}";
        }

        /// <summary>
        /// Fills the ring completely for each new level, then to the final amount. From level 4 at
        /// 0.7 to level 5 at 0.2, it grows to 1, is emptied, and grows to 0.2.
        /// </summary>
        private void AnimateRing(float oldFill, int oldLevel, float fill, int level)
        {
            Stage.Running.Tweens.Kill(_ring);
            // From level 2 to 10 there are 8 steps, more than 3, so the ring starts empty at level
            // 7 and is filled three times.
            if (level - oldLevel > MaxAnimatedLevels)
            {
                oldFill = 0;
                oldLevel = level - MaxAnimatedLevels;
            }
            var gained = Math.Max(0, level - oldLevel);
            // Without a new level, a smaller fill starts from 0 so that the ring doesn't run
            // backwards: from level 5 at 0.8 to level 1 at 0.2, it shows level 1 and grows from 0
            // to 0.2.
            Show(gained == 0 && fill < oldFill ? 0 : oldFill, gained > 0 ? oldLevel : level);
            _isLevellingUp = gained > 0;
            _star.Active = false;
            Sequence filling = new(_ring);
            filling.Wait(0.3f);
            for (var i = 1; i <= gained; i++)
            {
                // Each callback needs its own copy, because the loop shares one i, which has its
                // final value by the time they run.
                var next = oldLevel + i;
                filling.Append(FillTo(1)).Call(() =>
                {
                    Show(0, next);
                    SoundManager.Instance?.PlaySound("QuizCorrect1");
                }).Wait(0.2f);
            }

            filling.Append(FillTo(fill));
            if (_isLevellingUp)
            {
                filling.Completed(() =>
                {
                    _isLevellingUp = false;
                    SetupPulsatingStars();
                });
            }
        }

        private void SetupPulsatingStars() => _star.PulseWhile(_hasUnclaimed, 1.7f);

        private Tween FillTo(float amount) => _ring.TweenFloat(
            () => _ring.Amount, value => _ring.Amount = value, amount, AnimationDuration).Ease(Ease.OutQuart);
    }
}
