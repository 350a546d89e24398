namespace Orvo.UI.Visual;

/// <summary>A wide picture in slices that can be clicked. Each slice blends from one look to the other by its
/// state.</summary>
public sealed class HorizontalImageMap : Graphic, IPointerClick
{
    private float[] _sliceStates = [];

    /// <summary>Decides the slices' places and how high the picture is, which is as wide as the rectangle.</summary>
    public required Sprite ImageMap1 { get; init; }

    /// <summary>The look of a slice in state 1.</summary>
    public required Sprite ImageMap2 { get; init; }

    /// <summary>Where one slice ends and the next begins, in pixels from the left edge of the first picture.</summary>
    public required IReadOnlyList<int> ImageMapSlicePoints { get; init; }

    public IReadOnlyList<float> ImageMapSliceState { get => _sliceStates; init => _sliceStates = [.. value]; }

    /// <summary>In seconds.</summary>
    public float ImageMapTransitionDuration { get; init; }

    /// <summary>Hears which slice was clicked.</summary>
    public EngineEventWithInt OnClick { get; init; } = new();

    /// <summary>One for each slice, as far as there are any.</summary>
    public IReadOnlyList<EngineEventWithInt?> OnClickSection { get; init; } = [];

    /// <summary>The picture grows upwards out of a rectangle that is too low for it.</summary>
    protected override Padding Overflow => new(0, Math.Max(0, PictureHeight(Rect.Width) - Rect.Height), 0, 0);

    protected override int StyleVersion => base.StyleVersion + ImageMap2.Texture.Version + ImageMap1.Texture.Version;

    private int SliceCount => ImageMapSlicePoints.Count + 1;

    public void SetSliceActive(int index) => SetSlice(index, true);

    public void SetSliceInactive(int index) => SetSlice(index, false);

    public void SetSliceActiveExclusive(int index)
    {
        for (var i = 0; i < SliceCount; i++)
            SetSlice(i, i == index);
    }

    public void SetSlice(int index, bool active)
    {
        if (index < 0 || index >= _sliceStates.Length)
            return;
        var state = active ? 1 : 0;
        if (!ActiveAndEnabled || ImageMapTransitionDuration <= 0)
        {
            SetSlice(index, state);
            return;
        }

        // Only one slice changes at a time; the others are there at once.
        Stage.Running.Tweens.Kill(this, complete: true);
        this.TweenFloat(() => _sliceStates[index], value => SetSlice(index, value), state, ImageMapTransitionDuration);
    }

    public void SetSlice(int index, float value)
    {
        if (index < 0 || index >= _sliceStates.Length)
            return;
        _sliceStates[index] = value;
        Invalidate();
    }

    public void PointerClick(PointerEvent pointer)
    {
        if (Rect.ToLocal(pointer.Position) is not { } place)
            return;
        var slice = SliceAt((place.X - Rect.Min.X) / Rect.Width);
        OnClick.Raise(slice);
        if (slice < OnClickSection.Count)
            OnClickSection[slice]?.Raise(slice);
    }

    /// <summary>At this part of the width.</summary>
    public int SliceAt(float part)
    {
        var slice = 0;
        while (slice < ImageMapSlicePoints.Count && part >= ImageMapSlicePoints[slice] / ImageMap1.Part.Width)
            slice++;
        return slice;
    }

    protected override void Draw(in DrawArea area)
    {
        var (width, height) = (ImageMap1.Part.Width, PictureHeight(area.Width));
        var top = area.Height - height;
        // In one piece, so that there are no seams.
        area.Draw(ImageMap1.Texture, ImageMap1.Part, new(0, top, area.Width, area.Height), Colour.White);
        for (var (i, from) = (0, 0f); i < Math.Min(SliceCount, _sliceStates.Length); i++)
        {
            var to = i < ImageMapSlicePoints.Count ? ImageMapSlicePoints[i] : width;
            area.Draw(
                ImageMap2.Texture, ImageMap2.Part with { X = ImageMap2.Part.X + from, Width = to - from },
                new(area.Width * from / width, top, area.Width * to / width, area.Height),
                Colour.White.WithAlpha(_sliceStates[i]));
            from = to;
        }
    }

    private float PictureHeight(float width) => width * ImageMap1.Part.Height / ImageMap1.Part.Width;
}
