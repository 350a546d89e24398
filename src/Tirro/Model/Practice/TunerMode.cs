namespace Tirro.Model;

/// <summary>How the tuner selects a string, and what it does with it.</summary>
public enum TunerMode
{
    /// <summary>The learner selects the string.</summary>
    Manual,

    /// <summary>The string nearest to the sound is selected.</summary>
    Automatic,

    /// <summary>The tone of the selected string is played.</summary>
    Reference,

    /// <summary>No string is selected; the nearest note is shown.</summary>
    Chromatic,
}
