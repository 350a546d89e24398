namespace Tirro.Shell;

public static class Mail
{
    /// Opens a mail in the learner's own program, which only has to be sent. False where there is no such program.
    public static bool Open(string address, string subject, string body) => Stage.Running.Host.OpenAddress(
        $"mailto:{address}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}");
}
