using Modules.Init;
using Orvo.Core.Persistence;
using Orvo.Remoting;
using Tirro.Shell;

namespace Tirro.Home;

/// <summary>Replaces the placeholder for a banner by that of the current campaign.</summary>
internal static class PromotionalBannerWidgetState
{
    private const string ConfigKey = "t3_promo_banner";

    public static JsonNode Process(JsonNode page) =>
        JsonMacroExpand.PerformContentMacroExpansion(page, new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["promo_bar"] = static _ => RenderPromotionalBanner(),
        });

    /// <summary>Creates the JSON item of the banner, or nothing if there is no campaign or its configuration is
    /// invalid.</summary>
    public static IEnumerable<JsonNode> RenderPromotionalBanner()
    {
        try
        {
            Campaign campaign = new(JsonNode.Parse(
                ServiceManager.GetInstance<IRemoteConfig>()?.GetString(ConfigKey) ?? "{}"));
            return campaign.Visible && !GetDismissal(campaign.Id).Value
                ? [new BannerItem(campaign) { Id = "promo_banner" }.ToJson()] : [];
        }
        catch (Exception error)
        {
            Log.Warning("Error processing promotional banner: " + error.Message);
            return [];
        }
    }

    /// <summary>Returns the stored value that tells whether this learner has dismissed the campaign.</summary>
    public static ApplicationPersistentValue<bool> GetDismissal(string? campaign) =>
        new($"promo_{campaign}_{ServiceManager.GetInstance<IAuthenticatedUser>()?.Value?.CommonUserId}_hidden");
}
