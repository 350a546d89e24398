namespace Backend.Tests;

/// Where the devices of a test find their cloud.
public abstract class CloudPlace : IDisposable
{
    /// What the application is given after "--cloud".
    public abstract string Address { get; }

    public virtual string? OperatorKey => null;

    /// Whose clock the cloud goes by, if that isn't each device's own.
    public virtual TimeProvider Time { set { } }

    /// Where the mails lie that a device has asked for.
    public abstract string OutboxOf(string device);

    /// No device is there any more.
    public virtual void Rest()
    {
    }

    public virtual void Dispose()
    {
    }
}

/// The devices share a file.
internal sealed class SharedFile(string folder) : CloudPlace
{
    public override string Address => Path.Combine(folder, "cloud.db");

    public override string OutboxOf(string device) => Path.Combine(folder, device, "outbox");
}
