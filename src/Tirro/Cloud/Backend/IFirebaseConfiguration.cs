namespace Ostra.Cloud.Firebase;

/// How the cloud services are set up.
public interface IFirebaseConfiguration
{
    /// The first segment of the paths of profiles and user ids.
    string SchemaVersion { get; }

    string SchedulerPath { get; }

    /// A device signs its account in again at every start.
    bool AutomaticAnonymousLogin { get; }

    /// A device without an account gets one.
    bool AutomaticAnonymousSignup { get; }
}
