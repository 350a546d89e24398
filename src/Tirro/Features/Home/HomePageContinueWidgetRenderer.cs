using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

/// <param name="LessonsAmount">The number of lessons on the path. Without it the card shows no progress.</param>
/// <param name="LessonsCompleted">The completed lessons of all other modules than this one.</param>
[GenerateJson("home_continue")]
internal sealed partial record ContinueItem(
    string ContentHeading = "", string Title = "", string Subtitle = "", string Link = "", bool External = false,
    int LessonNumber = 0, string CardType = "", string Collection = "", int LessonsAmount = 0, int LessonsTotal = 0,
    int LessonsCompleted = 0) : CardItem;

/// <summary>A card that continues the lessons, with the progress on the learning path.</summary>
public sealed class HomePageContinueWidgetRenderer : ContentItemRenderer
{
    public const float Height = 150;

    private HomePageContinueWidgetRenderer() { }

    public static SceneObject Build()
    {
        HomePageContinueWidgetRenderer widget = new();
        return new("Home continue") { Anchored.Top(Height), new Group(), widget, widget.Body };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        ContinueItem item = new(json);
        var hero = Cards.Hero(
            item.ContentHeading, item.Title, item.Subtitle, "forward",
            () =>
            {
                HomePageAnalytics.OnContinueWidgetSelected(item.Link);
                this.OpenLink(item.Link, item.External);
            }, RectNode.Fill());
        if (item is { LessonsAmount: > 0, LessonsTotal: > 0, Collection: { Length: > 0 } module })
        {
            var done = CoreModelLocator.CoreModel.Value.ContentVisits.GetCompletedLessonsCountForCollection(module)
                + item.LessonsCompleted;
            var rect = Anchored.Bottom(8, 14);
            rect.SetOffsets(new(20, 14), new(-150, 22));
            hero.Add(Progress.Bar(
                rect, Math.Min(100, 100f * done / item.LessonsTotal), "accent1",
                Colour.White.WithAlpha(0.25f)));
        }

        Body.ReplaceChildren(hero);
    }
}
