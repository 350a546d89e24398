namespace Modules.CloudWorkflows;

/// <summary>The attributes of a learner that the server's workflows can read. Members are named like their
/// nodes.</summary>
/// <param name="email">The email address for news, or null without the learner's consent.</param>
/// <param name="fcm">The token by which the cloud sends messages to the device.</param>
[GenerateCursors]
public sealed record UserAttributes(
    string? email = null, string? fcm = null, string? utm_campaign = null, string? utm_source = null,
    string? utm_term = null, string? utm_content = null)
{
    public override string ToString() => $"UserAttributes(email={email}, fcm={fcm}, utm_source={utm_source})";
}
