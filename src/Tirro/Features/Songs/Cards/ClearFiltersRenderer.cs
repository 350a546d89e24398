using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("clear_filters")]
internal sealed partial record ClearFiltersItem() : CardItem;

/// <summary>A button that clears the filters of a song search, shown if nothing was found.</summary>
public sealed class ClearFiltersRenderer : ContentItemRenderer
{
    public const float Height = 60;

    private ClearFiltersRenderer() { }

    public static SceneObject Build() =>
        new("Clear filters row") { Anchored.Top(Height), new Group(), new ClearFiltersRenderer() };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        Object.ReplaceChildren();
        if (context is PlayPageViewContent page)
            Object.Add(Buttons.Secondary("Clear filters", page.ClearFilters, Anchored.Middle(200, 48)));
    }
}
