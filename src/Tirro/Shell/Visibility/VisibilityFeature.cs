namespace Tirro.Shell;

/// <summary>Registers the components that show parts of templates only to some learners, or on some pages.</summary>
internal static class VisibilityFeature
{
    public static Feature Entry { get; } = new()
    {
        RegisterComponents = static () =>
        {
            ComponentNames.Add<UrlPatternVisibilityModifier>();
            ComponentNames.Add<LocaleVisibilityModifier>();
            ComponentNames.Add<RemoteConfigUiVisibilityModifier>();
            ComponentNames.Add<UserPropVisibilityModifier>();
        },
    };
}
