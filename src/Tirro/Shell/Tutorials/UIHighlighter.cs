namespace Tirro.Shell;

/// <summary>Highlights the element that the anchor of a URL names, as in "tune/#Tuning".</summary>
public sealed class UIHighlighter : Behaviour
{
    private SceneObject? _highlightedObjectOriginal;

    /// <summary>The parent of the highlighted copy, above everything else on the page.</summary>
    public required SceneObject HighlightLayer { get; init; }

    /// <summary>Builds the marker around the element.</summary>
    public Func<SceneObject>? CrossHairs { get; init; }

    public void OnNavigation(string url)
    {
        ClearHighlights();
        if (Url.Parse(url).Anchor is { Length: > 0 } name)
            Highlight(name);
    }

    public void OnNavigateAway() => ClearHighlights();

    public void Highlight(string objectName)
    {
        if (UIHighlightable.GetObjectByName(objectName) is not { } element)
            return;
        _highlightedObjectOriginal = element;
        element.Active = false;
        var copy = element.Copy(HighlightLayer, keepWorldTransform: true);
        // Names must be unique.
        copy.Get<UIHighlightable>()?.Destroy();
        copy.Active = true;
        if (CrossHairs?.Invoke() is not { } marker)
            return;
        HighlightLayer.Add(marker);
        marker.Rect.WorldPosition = copy.Rect.WorldMiddle;
        marker.Rect.SizeDelta = copy.Rect.Size * copy.Rect.Scale;
    }

    public void ClearHighlights()
    {
        HighlightLayer.DestroyChildren();
        if (_highlightedObjectOriginal is { Exists: true } original)
            original.Active = true;
        _highlightedObjectOriginal = null;
    }
}
