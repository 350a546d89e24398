namespace Tirro.Model;

/// <summary>How the tuner is shown: as a page, on the way to another page, or in the onboarding.</summary>
public enum TunerType
{
    Standard,
    Slim,
    TunerFtux,
}
