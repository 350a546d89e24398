using System.Runtime.CompilerServices;

namespace Tirro.Browser;

public enum CardSide
{
    Any,
    Left,
    Right,
}

/// <summary>The cards for one type of items. Those whose extent along the list is known are only made when they come
/// into view.</summary>
public readonly record struct ContentItemTemplate(
    string Id, Template<ContentItemRenderer> Template, float StaticHeight = 0, bool IsColumnItem = false)
{
    /// <summary>In columns on a wide page, where it differs.</summary>
    public float WideHeight { get; init; }

    /// <summary>In columns these cards share the width of their rows, which end where the page does, and are equally
    /// high.</summary>
    public bool FillsRow { get; init; }

    /// <summary>In columns it stands on this side, below the others there, together with all cards that follow each
    /// other and can stand beside one another.</summary>
    public CardSide Side { get; init; }
}

/// <summary>A card, which draws one item of a content page. It may get another item at any time, and then draws all of
/// itself.</summary>
public abstract class ContentItemRenderer : LifecycleBehaviour
{
    public const float DefaultFadeDuration = 0.3f;

    /// <summary>The picture that each image waits for.</summary>
    private static readonly ConditionalWeakTable<TileImage, Promise<Sprite>> Awaited = [];

    /// <summary>In which a picture that was waited for gets its colours.</summary>
    public virtual float PlaceholderFadeDuration => DefaultFadeDuration;

    /// <summary>One without a height of its own gets one by its content or by its item.</summary>
    public abstract void Render(JsonNode item, IContentRenderingContext context);

    /// <summary>Until the picture comes, the image is grey, or not there if it had none. A slow picture never takes the
    /// place of a later one.</summary>
    public void FetchImage(TileImage image, Promise<Sprite> picture) => Fetch(image, picture).LogErrors();

    private async Task Fetch(TileImage image, Promise<Sprite> picture)
    {
        Awaited.AddOrUpdate(image, picture);
        image.Enabled = image.Sprite is not null;
        image.Desaturate = 1;
        var wasThere = picture.IsResolved;
        var sprite = await picture;
        if (!image.Exists || !Awaited.TryGetValue(image, out var latest) || latest != picture)
            return;
        Stage.Running.Tweens.Kill(image, complete: true);
        image.Sprite = sprite;
        image.Enabled = true;
        if (wasThere)
            image.Desaturate = 0;
        else
            image.TweenFloat(() => image.Desaturate, grey => image.Desaturate = grey, 0, PlaceholderFadeDuration);
    }
}
