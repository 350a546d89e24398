/*
 * Draws the banner of a campaign and handles its two actions, opening the link and dismissing it.
 * PromotionalBannerWidgetState decides whether a page gets a banner item at all. Build creates the
 * labels, background and buttons once, and Render puts a campaign into them and keeps it for the
 * clicks that follow. Dismiss stores a flag that the state class reads when the page is loaded
 * again.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

[GenerateJson("promo_banner")]
internal sealed partial record BannerItem(Campaign? Config = null) : CardItem;

/// <summary>A campaign, as the remote configuration describes it.</summary>
/// <param name="PushLink">Whether one can go back from the linked page.</param>
[GenerateJson]
internal sealed partial record Campaign(
    [JsonName("campaignId")] string? Id = null, bool Visible = false, string Header = "", string Title = "",
    string ColorLeft = "", string ColorRight = "", string Link = "", bool PushLink = false);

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

    /// <summary>
    /// The empty campaign makes both buttons do nothing until Render has run, as its link is empty
    /// and its id is null.
    /// </summary>
    private Campaign _campaign = new();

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

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // Without a campaign the method returns before it changes anything, so the texts, colours
        // and link from an earlier call stay.
        if (new BannerItem(json).Config is not { } campaign)
        {
            Log.Error("PromotionalBanner: No config data provided");
            return;
        }

        _campaign = campaign;
        _header.Text = campaign.Header;
        _title.Text = campaign.Title;
        // Set on each call, so that a header hidden for one campaign appears again for the next.
        _header.Object.Active = _header.Text.Length > 0;
        // Both colours have to parse. If only one does, the theme's gradient is used for the whole
        // banner, which also replaces the colours of an earlier campaign.
        _background.Gradient = Colour.TryParse(campaign.ColorLeft, out var left)
            && Colour.TryParse(campaign.ColorRight, out var right)
            ? new(left, right, 0) : Theme.Gradient("promo gradient");
    }

    public void OnClicked()
    {
        // A campaign may only inform, so an empty link makes the click do nothing.
        if (_campaign.Link is not { Length: > 0 } link)
            return;
        if (_campaign.PushLink)
            RouterSingleton.PushUrl(link);
        else
            RouterSingleton.Route(link);
    }

    /// <summary>Hides the campaign for this learner on this device.</summary>
    public void Dismiss()
    {
        // The id is part of the key under which the dismissal is stored, so without one the banner
        // stays.
        if (_campaign.Id is null)
            return;
        // This has to precede the reload, which would otherwise find the campaign not dismissed
        // and show it again. The key also contains the user's id, so a campaign with a new id
        // appears even after this one was dismissed.
        PromotionalBannerWidgetState.GetDismissal(_campaign.Id).Value = true;
        Object.GetAbove<ContentLoaderMixin>()?.Reload();
    }
}
