namespace Tirro.Shell;

/// <summary>For whom a page is shown. Templates may contain the numbers.</summary>
public enum OnboardingPageStatus
{
    All = 0,
    NotificationPermission = 2,
    MicrophonePermission = 3,
    AttPermission = 4,
    OncePerProfile = 5,
    OncePerDevice = 6,
    Signup = 7,
    EmailCredentials = 8,
    OncePerProfileOnlySignup = 9,
    Disable = 10,
}
