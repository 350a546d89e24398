namespace Tirro.Shell;

/// <summary>A list whose order changes every day. The page may choose how, and how many items stay at the
/// beginning.</summary>
public sealed class ShuffledContentBrowserRenderer : ContentBrowserRenderer
{
    public enum ShuffleMode
    {
        None,
        Rotate,
        Randomize,
    }

    /// <summary>The order of pages that don't choose one.</summary>
    public ShuffleMode Mode { get; init; }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var mode = !item.Has("shuffle") ? Mode : item["shuffle"].AsText switch
        {
            "rotate" => ShuffleMode.Rotate,
            "randomize" => ShuffleMode.Randomize,
            _ => ShuffleMode.None,
        };
        base.Render(mode == ShuffleMode.None || !item.Has("content") ? item : Shuffle(item, mode), context);
    }

    private static JsonNode Shuffle(JsonNode page, ShuffleMode mode)
    {
        var items = page["content"];
        var skipped = page["shuffle_skip"].AsInt;
        return page.With("content", mode == ShuffleMode.Rotate
            ? ShuffleContent.RotateByDay(items, skipped) : ShuffleContent.RandomizeByDay(items, skipped));
    }
}
