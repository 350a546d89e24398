namespace Orvo.UI.Visual;

/// <summary>A wide image with clickable slices. Each slice fades between two images by its state.</summary>
public sealed class HorizontalImageMap : Graphic, IPointerClick
{
    private float[] _sliceStates = [];

    /// <summary>The image for state 0. It is as wide as the rectangle, and determines the height.</summary>
    public required Sprite ImageMap1 { get; init; }

    /// <summary>The image for state 1.</summary>
    public required Sprite ImageMap2 { get; init; }

    /// <summary>The boundaries between slices, in pixels from the left edge of the first image.</summary>
    public required IReadOnlyList<int> ImageMapSlicePoints { get; init; }

    /// <summary>The state of each slice, from 0 for the first image to 1 for the second.</summary>
    public IReadOnlyList<float> ImageMapSliceState { get => _sliceStates; init => _sliceStates = [.. value]; }

    /// <summary>The duration of a fade in seconds.</summary>
    public float ImageMapTransitionDuration { get; init; }

    /// <summary>Raised with the index of the clicked slice.</summary>
    public EngineEventWithInt OnClick { get; init; } = new();

    /// <summary>An event for each slice, which is raised after <see cref="OnClick"/>.</summary>
    public IReadOnlyList<EngineEventWithInt?> OnClickSection { get; init; } = [];

    /// <summary>The image extends above the rectangle if the rectangle is too low for it.</summary>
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

    /// <summary>Fades a slice to the second image if it is active, otherwise to the first.</summary>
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

        // Only one slice is animated at a time. The others are completed.
        Stage.Running.Tweens.Kill(this, complete: true);
        this.TweenFloat(() => _sliceStates[index], value => SetSlice(index, value), state, ImageMapTransitionDuration);
    }

    /// <summary>Sets the state of a slice at once, from 0 for the first image to 1 for the second.</summary>
    public void SetSlice(int index, float value)
    {
        if (index < 0 || index >= _sliceStates.Length)
            return;
        _sliceStates[index] = value;
        Invalidate();
    }

    public void PointerClick(PointerEvent pointer)
    {
        if (Rect.ToLocal(pointer.Position) is not { } position)
            return;
        var slice = SliceAt((position.X - Rect.Min.X) / Rect.Width);
        OnClick.Raise(slice);
        if (slice < OnClickSection.Count)
            OnClickSection[slice]?.Raise(slice);
    }

    /// <summary>Returns the slice at this fraction of the width.</summary>
    public int SliceAt(float fraction)
    {
        var slice = 0;
        while (slice < ImageMapSlicePoints.Count && fraction >= ImageMapSlicePoints[slice] / ImageMap1.Part.Width)
            slice++;
        return slice;
    }

    protected override void Draw(in DrawArea area)
    {
        var width = ImageMap1.Part.Width;
        var height = PictureHeight(area.Width);
        var top = area.Height - height;
        // Drawn in one piece to avoid seams.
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
