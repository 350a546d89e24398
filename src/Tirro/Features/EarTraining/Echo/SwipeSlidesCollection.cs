using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Slides in a row, of which one is shown: the value is its place. A finger draws the next one in.</summary>
internal sealed class SwipeSlidesCollection : ViewModelComponent<int>
{
    /// <summary>Logical pixels that a finger has to go.</summary>
    private const float SwipeThreshold = 100;

    /// <summary>In seconds.</summary>
    private const float MaxSlideSeconds = 0.3f;

    private readonly EarTrainingSlide[] _slides;
    private readonly CarouselPaginator _strip = new() { DeactivateOtherPages = true };
    private readonly GestureArea _gestures;
    private int _previous;

    public SwipeSlidesCollection(RectNode place, params EarTrainingSlide[] slides)
    {
        _slides = slides;
        _gestures = new() { Vertical = false, Panned = { Follow } };
        _ = new SceneObject("Slides")
        {
            place, this, new Mask(), new Touchable(), _gestures,
            new SceneObject("Strip") { RectNode.Fill(), _strip }.With(slides.Select(static slide => slide.Object)),
        };
    }

    /// <summary>The next slide lies above, and a finger draws it down.</summary>
    public bool IsVertical
    {
        get;
        init => (field, _strip.IsVertical, _gestures.Vertical, _gestures.Horizontal) = (value, value, value, !value);
    }

    /// <summary>In logical pixels a second. No way takes longer than a moment, however far it is.</summary>
    public float SlideSpeed { get; init; } = 100;

    /// <summary>The row can't be drawn past its ends.</summary>
    public bool Clamped { get; init; } = true;

    public int SlidesCount => _slides.Length;

    public EarTrainingSlide CurrentSlide => _slides[Value];

    public void SlideTo(EarTrainingSlide slide) => SlideTo(Array.IndexOf(_slides, slide));

    public void SlideTo(int index)
    {
        if (index >= 0)
            SetValue(index);
    }

    public void NextSlide() => SetValue(Math.Min(Value + 1, SlidesCount - 1));

    private int Axis => IsVertical ? 1 : 0;

    protected override void ModelDidUpdate(int newValue)
    {
        base.ModelDidUpdate(newValue);
        _slides.ElementAtOrDefault(_previous)?.SlidedAway.Raise();
        _previous = newValue;
        _slides.ElementAtOrDefault(newValue)?.SlidedInto.Raise();
        Animate();
    }

    private void Animate()
    {
        var way = Math.Abs(Value - _strip.ScrollX) * Rect.Size[Axis];
        _strip.ScrollTo(Value, Math.Min(way / SlideSpeed, MaxSlideSeconds)).Ease(Ease.OutCubic);
    }

    private void Follow(GestureParameters gesture)
    {
        if (!CurrentSlide.Swipeable)
            return;
        var distance = gesture.Distance[Axis] / Stage.Running.Surface.Density;
        var (first, last) = (CurrentSlide.AllowBackwards ? Value - 1 : Value, Value + 1);
        if (Clamped)
        {
            first = Math.Max(0, first);
            last = Math.Min(last, SlidesCount - 1);
        }
        Stage.Running.Tweens.Kill(_strip);
        _strip.ScrollX = Math.Clamp(Value - distance / Rect.Size[Axis], first, last);
        if (gesture.State != GestureState.End)
            return;
        var wanted = Math.Abs(distance) < SwipeThreshold ? Value : Value - Math.Sign(distance);
        if (Math.Clamp(wanted, Math.Max(0, first), SlidesCount - 1) is var next && next != Value)
            SetValue(next);
        else
            Animate();
    }
}
