using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

using Orvo.Core;

/// <summary>A banner for a campaign. The remote configuration enables it, and the learner can dismiss it.</summary>
public sealed class PromotionalBanner : ContentItemRenderer
{
    public const float Height = 104;

    private readonly TextLabel _header = Parts.Label("", "Overline", "white/default");
    private readonly TextLabel _title = Parts.Label("", "Title 1", "white/default");
    private readonly RoundedImage _background = new()
    {
        Radius = Cards.Radius, Gradient = Theme.Gradient("promo gradient"), Shadow = Theme.Elevation("1"),
    };

    private JsonNode _config = JsonNode.Missing;

    private PromotionalBanner() { }

    public static SceneObject Build()
    {
        PromotionalBanner banner = new();
        return new("Promotion")
        {
            Anchored.Top(Height), new Group(), banner, banner._background,
            new Button { Clicked = { banner.OnClicked } },
            new FocusRing { Radius = Cards.Radius }, new HoverShade { Radius = Cards.Radius },
            new SceneObject("Words")
            {
                Anchored.Inside(20, 8, 60, 8),
                new VerticalGroup { Spacing = 4, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject("Header") { banner._header }, new SceneObject("Title") { banner._title },
            },
            Buttons.Icon(
                "close", banner.Dismiss, Anchored.TopRight(2, 2, Buttons.IconSize, Buttons.IconSize), "white/default",
                20),
        };
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        if (!item.Has("config"))
        {
            Log.Error("PromotionalBanner: No config data provided");
            return;
        }

        _config = item["config"];
        _header.Text = _config["header"].AsText;
        _title.Text = _config["title"].AsText;
        _header.Object.Active = _header.Text.Length > 0;
        _background.Gradient = Colour.TryParse(_config["color_left"].AsText, out var left)
            && Colour.TryParse(_config["color_right"].AsText, out var right)
            ? new(left, right, 0) : Theme.Gradient("promo gradient");
    }

    public void OnClicked()
    {
        if (_config["link"].AsText is not { Length: > 0 } link)
            return;
        if (_config["push_link"].AsBool)
            RouterSingleton.PushUrl(link);
        else
            RouterSingleton.Route(link);
    }

    /// <summary>Hides the campaign for this learner on this device.</summary>
    public void Dismiss()
    {
        if (!_config.Has("campaignId"))
            return;
        PromotionalBannerWidgetState.GetDismissal(_config["campaignId"].AsText).Value = true;
        Object.GetAbove<ContentLoaderMixin>()?.Reload();
    }
}
