using Modules.Geo;

namespace Tirro.Shell;

/// <summary>Shows an object only to learners in certain countries, or only to all others. A learner whose country is
/// unknown counts as one of the others.</summary>
public sealed class LocaleVisibilityModifier : Behaviour
{
    /// <summary>Whether the object is shown in these countries, and not in all others.</summary>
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
