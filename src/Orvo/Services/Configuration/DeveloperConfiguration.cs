namespace Modules.Init;

/// <summary>Options for developers. In a release build, the first two are off.</summary>
public readonly record struct DeveloperConfiguration(
    bool disableFvm = false, bool disableWelcomeBack = false, bool enableLaunchUrl = false, string? launchUrl = null)
{
    public bool DisableFvm => CompilerDirectives.DEVELOPMENT_BUILD && disableFvm;

    public bool DisableWelcomeBack => CompilerDirectives.DEVELOPMENT_BUILD && disableWelcomeBack;

    public string LaunchUrl => enableLaunchUrl ? launchUrl ?? "" : "";
}
