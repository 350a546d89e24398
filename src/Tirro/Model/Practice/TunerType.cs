namespace Tirro.Model;

/// How the tuner shows: as a page, as a stop on the way to another one, or within the first steps.
public enum TunerType
{
    Standard,
    Slim,
    TunerFtux,
}
