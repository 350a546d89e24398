namespace Ostra.Cloud.Firebase;

/// <summary>How the cloud services are set up.</summary>
public interface IFirebaseConfiguration
{
    /// <summary>The address of the database, from which <see cref="global::Backend.Cloud.FromAddress"/> finds its
    /// root.</summary>
    string Url { get; }

    /// <summary>The first segment of the paths of profiles and user ids.</summary>
    string SchemaVersion { get; }

    /// <summary>The address of the database with everything that workflows keep.</summary>
    string WorkflowUrl { get; }

    string SchedulerPath { get; }

    /// <summary>A device signs its account in again at every start.</summary>
    bool AutomaticAnonymousLogin { get; }

    /// <summary>A device without an account gets one.</summary>
    bool AutomaticAnonymousSignup { get; }

    /// <summary>Whether the device remembers anything of the cloud when the program has ended.</summary>
    bool EnablePersistence { get; }
}
