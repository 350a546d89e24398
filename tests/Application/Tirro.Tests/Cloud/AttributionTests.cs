/*
 * Runs the attribution connector against the shared SDK instance and looks at what arrives there.
 * Of the countries tried, only "US" lets events and a user id through; "DE", an empty and a
 * missing country report nothing.
 */
using Ostra.Cloud.Attribution;

namespace Tirro.Tests;

public sealed class AttributionTests : StageTest
{
    [Theory]
    [InlineData("US", "af_begun step=1,5", "cid_")]
    [InlineData("DE", "", "")]
    [InlineData("", "", "")]
    [InlineData(null, "", "")]
    public void ReportsEventsOnlyWhereNoConsentIsNeeded(string? country, string events, string user)
    {
        Host.UseCulture("de-DE");
        var service = AttributionSdk.Instance;
        var analytics = new AttributionConnector().Begin("key", "app", country).Value;
        UserIdentity learner = new() { Uid = "somebody" };
        analytics.OnUserIdentityChanged(learner);
        analytics.Track("song_heard", new() { ["step"] = 2 }, DateTime.UtcNow);
        analytics.Track("af_begun", new() { ["step"] = 1.5, ["none"] = null }, DateTime.UtcNow);
        // The replacement turns the expected text into step=1.5. Under de-DE a double would be
        // formatted as 1,5, so the value must already arrive as culture-independent text. The
        // event song_heard and the null parameter must be missing.
        Assert.Equal(events.Replace(',', '.'), string.Join(' ', service.Events.Select(
            static told => string.Join(
                ' ', [told.Name, .. told.Values.Select(static pair => $"{pair.Key}={pair.Value}")]))));
        Assert.Equal(user.Length > 0 ? user + learner.CommonUserId : "", service.CustomerUserId);
    }

    [Fact]
    public void PassesOnTheLinkOfACampaign()
    {
        List<string> links = [];
        // The handler is static, so it is set before Begin and needs no connector instance.
        AttributionConnector.OnReceiveDeeplink = links.Add;
        _ = new AttributionConnector().Begin("key", "app", "US");
        AttributionSdk.Instance.ReceiveDeepLink(
            new Dictionary<string, string> { ["campaign"] = "spring", ["medium"] = "poster" }, "tune/");
        Assert.Equal(["tune/"], links);
        Assert.Contains(Host.Log, static line => line.Text == "campaign: spring\nmedium: poster");
    }
}
