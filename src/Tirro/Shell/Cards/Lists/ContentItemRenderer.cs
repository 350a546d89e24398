using System.Runtime.CompilerServices;

namespace Tirro.Shell;

/// <summary>The side of a wide page on which a card stands.</summary>
public enum CardSide
{
    Any,
    Left,
    Right,
}

/// <summary>How items of one type are shown.</summary>
/// <param name="Id">The items' type, as their JSON names it.</param>
/// <param name="StaticHeight">The card's height in logical pixels, or 0 if it depends on the item. Cards of a known
/// height are only created when they come into view.</param>
/// <param name="IsColumnItem">Whether the card takes one column of a wide page, and not its whole width.</param>
public readonly record struct ContentItemTemplate(
    string Id, Template<ContentItemRenderer> Template, float StaticHeight = 0, bool IsColumnItem = false)
{
    /// <summary>The height in columns on a wide page, or 0 if it is the same.</summary>
    public float WideHeight { get; init; }

    /// <summary>Whether cards in a row share its whole width, and are equally high.</summary>
    public bool FillsRow { get; init; }

    /// <summary>The side on which the card stands in columns, below earlier cards of that side.</summary>
    public CardSide Side { get; init; }
}

/// <summary>A card that shows one item of a page. It may be given another item at any time.</summary>
public abstract class ContentItemRenderer : LifecycleBehaviour
{
    public const float DefaultFadeDuration = 0.3f;

    /// <summary>The sprite that each image waits for.</summary>
    private static readonly ConditionalWeakTable<TileImage, Promise<Sprite>> LatestPictures = [];

    /// <summary>The part that is built again for each item. <see cref="CardBackground"/> adds it to the card.</summary>
    internal SceneObject Body => field ??= new("Body") { RectNode.Fill() };

    /// <summary>The seconds in which a picture gains its colours after it was loaded.</summary>
    public virtual float PlaceholderFadeDuration => DefaultFadeDuration;

    /// <summary>Shows the item, which each kind of card reads as a <see cref="CardItem"/> of its own. A card without a
    /// static height sets its own here.</summary>
    public abstract void Render(JsonNode json, IContentRenderingContext context);

    /// <summary>Shows a picture once it is loaded. Until then the image is grey, or hidden if it has none. A slow
    /// picture never replaces a later one.</summary>
    public void FetchImage(TileImage image, Promise<Sprite> picture) => ShowWhenLoaded(image, picture).LogErrors();

    private async Task ShowWhenLoaded(TileImage image, Promise<Sprite> picture)
    {
        LatestPictures.AddOrUpdate(image, picture);
        image.Enabled = image.Sprite is not null;
        image.Desaturate = 1;
        var wasLoaded = picture.IsResolved;
        var sprite = await picture;
        if (!image.Exists || !LatestPictures.TryGetValue(image, out var latest) || latest != picture)
            return;
        Stage.Running.Tweens.Kill(image, complete: true);
        image.Sprite = sprite;
        image.Enabled = true;
        if (wasLoaded)
            image.Desaturate = 0;
        else
            image.TweenFloat(() => image.Desaturate, grey => image.Desaturate = grey, 0, PlaceholderFadeDuration);
    }
}
