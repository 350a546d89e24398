namespace Tirro.Shell;

/// Rules by which templates show their parts to some learners only, or on some pages.
internal static class VisibilityFeature
{
    public static Feature Entry { get; } = new()
    {
        NameComponents = static () =>
        {
            ComponentNames.Add<UrlPatternVisibilityModifier>();
            ComponentNames.Add<LocaleVisibilityModifier>();
            ComponentNames.Add<RemoteConfigUiVisibilityModifier>();
            ComponentNames.Add<UserPropVisibilityModifier>();
        },
    };
}
