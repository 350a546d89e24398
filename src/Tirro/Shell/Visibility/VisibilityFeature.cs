namespace Tirro.Shell;

/// <summary>Rules by which templates show their parts to some learners only, or on some pages.</summary>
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
