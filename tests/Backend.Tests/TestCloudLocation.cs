namespace Backend.Tests;

/// <summary>The type of cloud that the devices of a test use: a file or a server.</summary>
public abstract class TestCloudLocation : IDisposable
{
    /// <summary>The value of the application's option "--cloud".</summary>
    public abstract string Address { get; }

    public virtual string? OperatorKey => null;

    /// <summary>The clock of the cloud. By default each device uses its own.</summary>
    public virtual TimeProvider Time { set { } }

    /// <summary>Returns the folder with the mails that a device has requested.</summary>
    public abstract string OutboxOf(string device);

    /// <summary>Called when no device is open any more.</summary>
    public virtual void Rest()
    {
    }

    public virtual void Dispose()
    {
    }
}

/// <summary>A file that all devices share.</summary>
internal sealed class SharedFile(string folder) : TestCloudLocation
{
    public override string Address => Path.Combine(folder, "cloud.db");

    public override string OutboxOf(string device) => Path.Combine(folder, device, "outbox");
}
