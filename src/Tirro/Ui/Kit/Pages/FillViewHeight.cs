namespace Tirro.UI;

/// <summary>Keeps the content of a scroll view at least as high as the view, so that it can be centred, or flexible
/// space can push buttons to the lower edge.</summary>
internal sealed class FillViewHeight : Component, ISizeListener
{
    /// <summary>Whether to do so only in portrait, or only in landscape. Null means both.</summary>
    public bool? InPortrait { get; init; }

    /// <summary>Builds an empty object that takes all the height that is left.</summary>
    public static SceneObject FlexibleSpace() => new("Flexible room") { new LayoutElement { Flexible = new(-1, 1) } };

    public void SizeChanged() => Object.GetOrAdd<ScrollView>().Content?.Object.GetOrAdd<LayoutElement>().Min =
        new(-1, InPortrait == (Rect.Width > Rect.Height) ? -1 : Rect.Height);

    protected override void EnableStep() => SizeChanged();
}
