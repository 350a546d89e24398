namespace Tirro.PlayAlong;

/// <summary>What keeps the program from hearing the learner.</summary>
internal enum HearingObstacle
{
    None,
    NoPermission,
    NoMicrophone,

    /// <summary>The song comes out of it, and drowns the ukulele.</summary>
    Loudspeaker,

    /// <summary>Another program uses it.</summary>
    BusyMicrophone,
    MutedMicrophone,
}
