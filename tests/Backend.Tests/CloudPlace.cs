namespace Backend.Tests;

/// <summary>Where the devices of a test find their cloud.</summary>
public abstract class CloudPlace : IDisposable
{
    /// <summary>What the application is given after "--cloud".</summary>
    public abstract string Address { get; }

    public virtual string? OperatorKey => null;

    /// <summary>Whose clock the cloud goes by, if that isn't each device's own.</summary>
    public virtual TimeProvider Time { set { } }

    /// <summary>Where the mails lie that a device has asked for.</summary>
    public abstract string OutboxOf(string device);

    /// <summary>No device is there any more.</summary>
    public virtual void Rest()
    {
    }

    public virtual void Dispose()
    {
    }
}

/// <summary>The devices share a file.</summary>
internal sealed class SharedFile(string folder) : CloudPlace
{
    public override string Address => Path.Combine(folder, "cloud.db");

    public override string OutboxOf(string device) => Path.Combine(folder, device, "outbox");
}
