using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A row of slides, whose value is the index of the visible one. It can be swiped.</summary>
internal sealed class SwipeSlidesCollection : ViewModelComponent<int>
{
    /// <summary>The minimum length of a swipe in logical pixels.</summary>
    private const float SwipeThreshold = 100;

    /// <summary>The maximum length of the animation.</summary>
    private const float MaxSlideSeconds = 0.3f;

    private readonly EarTrainingSlide[] _slides;
    private readonly CarouselPaginator _carousel = new() { DeactivateOtherPages = true };
    private readonly GestureArea _gestures;
    private int _previousIndex;

    public SwipeSlidesCollection(RectNode rect, params EarTrainingSlide[] slides)
    {
        _slides = slides;
        _gestures = new() { Vertical = false, Panned = { OnPanned } };
        // The new object becomes this component's Object.
        _ = new SceneObject("Slides")
        {
            rect, this, new Mask(), new Touchable(), _gestures,
            new SceneObject("Strip") { RectNode.Fill(), _carousel }.With(slides.Select(static slide => slide.Object)),
        };
    }

    /// <summary>Whether the slides are in a column. The next one is then above, and is pulled down.</summary>
    public bool IsVertical
    {
        get;
        init => (field, _carousel.IsVertical, _gestures.Vertical, _gestures.Horizontal) = (value, value, value, !value);
    }

    /// <summary>The speed of the animation in logical pixels per second. Over long distances it is faster, so that it
    /// doesn't take longer than <see cref="MaxSlideSeconds"/>.</summary>
    public float SlideSpeed { get; init; } = 100;

    /// <summary>Whether the first and the last slide can't be pulled further.</summary>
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
        _slides.ElementAtOrDefault(_previousIndex)?.SlidedAway.Raise();
        _previousIndex = newValue;
        _slides.ElementAtOrDefault(newValue)?.SlidedInto.Raise();
        Animate();
    }

    private void Animate()
    {
        var distance = Math.Abs(Value - _carousel.ScrollX) * Rect.Size[Axis];
        _carousel.ScrollTo(Value, Math.Min(distance / SlideSpeed, MaxSlideSeconds)).Ease(Ease.OutCubic);
    }

    private void OnPanned(GestureParameters gesture)
    {
        if (!CurrentSlide.Swipeable)
            return;
        var distance = gesture.Distance[Axis] / Stage.Running.Surface.Density;
        var first = CurrentSlide.AllowBackwards ? Value - 1 : Value;
        var last = Value + 1;
        if (Clamped)
        {
            first = Math.Max(0, first);
            last = Math.Min(last, SlidesCount - 1);
        }
        Stage.Running.Tweens.Kill(_carousel);
        _carousel.ScrollX = Math.Clamp(Value - distance / Rect.Size[Axis], first, last);
        if (gesture.State != GestureState.End)
            return;
        var target = Math.Abs(distance) < SwipeThreshold ? Value : Value - Math.Sign(distance);
        if (Math.Clamp(target, Math.Max(0, first), SlidesCount - 1) is var next && next != Value)
            SetValue(next);
        else
            Animate();
    }
}
