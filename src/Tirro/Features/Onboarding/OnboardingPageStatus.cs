namespace Tirro.Onboarding;

/// <summary>Who sees a page. Templates may contain the numbers.</summary>
public enum OnboardingPageStatus
{
    All = 0,

    /// <summary>Learners who were never asked whether they want notifications.</summary>
    NotificationPermission = 2,

    /// <summary>Nobody. The microphone is asked for when a page needs it.</summary>
    MicrophonePermission = 3,

    /// <summary>Nobody. This permission to track users exists only on phones.</summary>
    AttPermission = 4,

    /// <summary>Learners who haven't seen the page on any device.</summary>
    OncePerProfile = 5,

    /// <summary>Everybody who hasn't seen the page on this device.</summary>
    OncePerDevice = 6,

    /// <summary>Learners who aren't signed in, not even anonymously.</summary>
    Signup = 7,

    /// <summary>Everybody, if <see cref="OnboardingWithPermissions.RequireEmailAndPassword"/> is set.</summary>
    EmailCredentials = 8,

    /// <summary>Like <see cref="OncePerProfile"/>, but only after <see cref="OnboardingWithPermissions.SignUpStarted"/>
    /// was set.</summary>
    OncePerProfileOnlySignup = 9,

    /// <summary>Nobody.</summary>
    Disable = 10,
}
