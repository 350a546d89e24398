using System.Net.Mail;

namespace Backend;

/// What stands on a certificate.
public sealed record Certificate(string Template, string Name, string Date);

/// Operations of the cloud that are called by name with a map. The caller's uid goes with the call.
public sealed class Functions
{
    private readonly Cloud _cloud;
    private readonly Dictionary<string, Func<CallData, Task<object?>>> _functions = [];

    internal Functions(Cloud cloud, Scheduler scheduler)
    {
        _cloud = cloud;
        Add("authentication_getToken", call => new Dictionary<string, object?>
        {
            ["token"] = cloud.Accounts.Tokens.IssueSignIn(call.Text("uid"), call.Text("secret")),
        });
        // Knowing a device must not be enough to learn whose it is.
        Add("authentication_getUserIdForDevice", static _ =>
            throw new CloudException(CloudError.PermissionDenied, "Users can't be looked up by device."));
        Add("messaging_schedule", scheduler.Add);
        _functions["pdf_export"] = MailCertificateAsync;
    }

    public async Task<IReadOnlyDictionary<string, object>> CallAsync(
        string name, IEnumerable<KeyValuePair<string, object?>>? data = null)
    {
        CallData call = new(Tree.Normalise(data));
        var answer = _functions.TryGetValue(name, out var function)
            ? await function(call)
            : throw new CloudException(CloudError.NotFound, $"There is no function \"{name}\".");
        return Tree.Children(Tree.Normalise(answer)).ToDictionary();
    }

    /// One that works on the file, in one piece.
    private void Add(string name, Func<CallData, object?> function) =>
        _functions[name] = call => _cloud.Ask(name, Offline.Fails, () => _cloud.Commit(() => function(call)));

    private async Task<object?> MailCertificateAsync(CallData call)
    {
        var print = _cloud.Options.PrintCertificate ??
            throw new CloudException(CloudError.NotFound, "Certificates can't be printed here.");
        var email = call.Text("userEmail");
        Outbox.Check(email);
        Certificate certificate = new(call.Text("templateName"), call.Text("userName"), call.Text("date"));
        // Drawing takes its time, which nobody else has to wait for.
        var pdf = await Task.Run(() => print(certificate));
        return await _cloud.Ask("pdf_export", Offline.Fails, () =>
        {
            using Attachment file = new(new MemoryStream(pdf), "Certificate.pdf", "application/pdf");
            _cloud.Outbox.Send(email, "Your certificate", $"Congratulations, {certificate.Name}!\n", file);
            return (object?)new Dictionary<string, object?>
            {
                ["success"] = true, ["message"] = "The certificate was sent.",
            };
        });
    }
}
