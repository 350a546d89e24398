namespace Ostra.Cloud.Firebase;

/// <summary>How the cloud services are set up.</summary>
public interface IFirebaseConfiguration
{
    /// <summary>The first segment of the paths of profiles and user ids.</summary>
    string SchemaVersion { get; }

    string SchedulerPath { get; }

    /// <summary>A device signs its account in again at every start.</summary>
    bool AutomaticAnonymousLogin { get; }

    /// <summary>A device without an account gets one.</summary>
    bool AutomaticAnonymousSignup { get; }
}
