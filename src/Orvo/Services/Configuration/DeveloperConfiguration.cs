namespace Modules.Init;

/// <summary>Switches for developers; in a release build they are off whatever they were set to.</summary>
public readonly record struct DeveloperConfiguration(
    bool disableFvm = false, bool disableWelcomeBack = false, bool enableLaunchUrl = false, string? launchUrl = null)
{
    public bool DisableFvm => CompilerDirectives.DEVELOPMENT_BUILD && disableFvm;

    public bool DisableWelcomeBack => CompilerDirectives.DEVELOPMENT_BUILD && disableWelcomeBack;

    public string LaunchUrl => enableLaunchUrl ? launchUrl ?? "" : "";
}
