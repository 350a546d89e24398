namespace Tirro.Model;

/// <summary>How the tuner shows: as a page, as a stop on the way to another one, or within the first steps.</summary>
public enum TunerType
{
    Standard,
    Slim,
    TunerFtux,
}
