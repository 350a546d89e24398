namespace Modules.CloudWorkflows;

/// <summary>What the server's workflows may know of a learner. The members are named as their nodes are.</summary>
/// <param name="email">Where the learner wants to get news; none without their consent.</param>
[GenerateCursors]
public sealed record UserAttributes(
    string? email = null, string? fcm = null, string? utm_campaign = null, string? utm_source = null,
    string? utm_term = null, string? utm_content = null)
{
    public override string ToString() => $"UserAttributes(email={email}, fcm={fcm}, utm_source={utm_source})";
}
