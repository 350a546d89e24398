using Modules.Geo;

namespace Tirro.Shell;

/// <summary>Shows an object to learners in some countries, or to all others. While the country is unknown, it is none
/// of them.</summary>
public sealed class LocaleVisibilityModifier : Behaviour
{
    public bool ShouldBeVisible { get; set; } = true;

    /// <summary>The beginnings of country codes.</summary>
    public List<string> Regions { get; set; } = [];

    public SceneObject? Target { get; set; }

    public void UpdateVisibility() => Target?.Active = VisibilityForLocale();

    public bool VisibilityForLocale() => Regions.Exists(
        static region => Geo.LastResolvedCountry?.StartsWith(region, StringComparison.Ordinal) == true)
            == ShouldBeVisible;

    protected override void EnableStep() => UpdateVisibility();
}
