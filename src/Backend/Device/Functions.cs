/*
 * Runs a named function and returns the children of its answer as a dictionary. CallAsync sends
 * names to the cloud, except "pdf_export", which MailCertificateAsync handles here by drawing a
 * PDF and passing it to the outbox. Both paths run inside Cloud.Run and their answers are
 * converted alike.
 */
using System.Net.Mail;

namespace Backend;

/// <summary>Calls functions of the cloud by name.</summary>
public sealed class Functions
{
    private readonly Cloud _cloud;

    internal Functions(Cloud cloud) => _cloud = cloud;

    public Task<IReadOnlyDictionary<string, object>> CallAsync(
        string name, IEnumerable<KeyValuePair<string, object?>>? data = null)
    {
        // This method isn't async, so an exception here reaches the caller directly, not through
        // the task.
        var callData = Tree.Normalise(data);
        return _cloud.Run<IReadOnlyDictionary<string, object>>(name, async () =>
        {
            var answer = name == "pdf_export"
                ? await MailCertificateAsync(new CallData(callData))
                : await _cloud.CallAsync(OfflineRule.Fail, name, callData);
            return Tree.Children(answer).ToDictionary();
        });
    }

    /// <summary>Draws a certificate on this device, which has the fonts, and mails it.</summary>
    private async Task<object?> MailCertificateAsync(CallData call)
    {
        var print = _cloud.Options.PrintCertificate ??
            throw new CloudException(CloudError.NotFound, "Certificates can't be printed here.");
        var email = call.GetText("userEmail");
        // Checked before the slow drawing, so a refused address costs no work.
        Outbox.CheckEmailAddress(email);
        Certificate certificate = new(call.GetText("templateName"), call.GetText("userName"), call.GetText("date"));
        // Drawing is slow, so it runs on a pool thread.
        var pdf = await Task.Run(() => print(certificate));
        using Attachment file = new(new MemoryStream(pdf), "Certificate.pdf", "application/pdf");
        // The attachment is disposed when this method returns, so AddMail must have read it by
        // then.
        _cloud.Outbox.AddMail(
            _cloud.Accounts.CurrentUser?.Uid, email, "Your diploma from Tirro",
            $"Congratulations, {certificate.Name}!\n", file);
        return CallData.CreateMap(("success", true), ("message", "The certificate was sent."));
    }
}
