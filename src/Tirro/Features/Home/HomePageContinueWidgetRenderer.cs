using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

/// <summary>A card that continues the lessons, with the progress on the learning path.</summary>
public sealed class HomePageContinueWidgetRenderer : ContentItemRenderer
{
    public const float Height = 150;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };

    private HomePageContinueWidgetRenderer() { }

    public static SceneObject Build()
    {
        HomePageContinueWidgetRenderer widget = new();
        return new("Home continue") { Anchored.Top(Height), new Group(), widget, widget._body };
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var link = item["link"].AsText;
        var isExternal = item["external"].AsBool;
        var hero = Cards.Hero(
            item["content_heading"].AsText, item["title"].AsText, item["subtitle"].AsText, "forward",
            () =>
            {
                HomePageAnalytics.OnContinueWidgetSelected(link);
                this.OpenLink(link, isExternal);
            }, RectNode.Fill());
        if (item["lessons_amount"].AsInt > 0 && item["lessons_total"].AsInt > 0
            && item["collection"].AsText is { Length: > 0 } module)
        {
            var done = CoreModelLocator.CoreModel.Value.ContentVisits.GetCompletedLessonsCountForCollection(module)
                + item["lessons_completed"].AsInt;
            var rect = Anchored.Bottom(8, 14);
            rect.SetOffsets(new(20, 14), new(-150, 22));
            hero.Add(Progress.Bar(
                rect, Math.Min(100, 100f * done / item["lessons_total"].AsInt), "accent1",
                Colour.White.WithAlpha(0.25f)));
        }

        _body.ReplaceChildren(hero);
    }
}
