namespace Tirro.PlayAlong;

/// <summary>Why the program can't hear the learner.</summary>
internal enum HearingObstacle
{
    None,
    NoPermission,
    NoMicrophone,

    /// <summary>The song plays from a loudspeaker, which drowns the ukulele.</summary>
    Loudspeaker,

    /// <summary>Another program uses the microphone.</summary>
    BusyMicrophone,
    MutedMicrophone,
}
