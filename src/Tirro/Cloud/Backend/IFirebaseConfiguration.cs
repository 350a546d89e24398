namespace Ostra.Cloud.Firebase;

/// <summary>The settings of the cloud's services.</summary>
public interface IFirebaseConfiguration
{
    /// <summary>The URL of the database. <see cref="global::Backend.Cloud.FromUrl"/> returns its root.</summary>
    string Url { get; }

    /// <summary>The version of the database's structure, which is the first segment of its paths.</summary>
    string SchemaVersion { get; }

    /// <summary>The URL of the workflows' database.</summary>
    string WorkflowUrl { get; }

    /// <summary>The path of the scheduler's queue in the database.</summary>
    string SchedulerPath { get; }

    /// <summary>Whether a device signs in to its account at every start.</summary>
    bool AutomaticAnonymousLogin { get; }

    /// <summary>Whether a device without an account gets one.</summary>
    bool AutomaticAnonymousSignup { get; }

    /// <summary>Whether the device keeps a copy of the cloud's data when the program ends.</summary>
    bool EnablePersistence { get; }
}
