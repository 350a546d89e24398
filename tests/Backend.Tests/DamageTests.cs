namespace Backend.Tests;

public sealed class DamageTests : CloudTest
{
    [Theory]
    [InlineData(0, 200)]
    [InlineData(100, 4000)]
    public async Task ADamagedCloudIsPutAsideAndTheDeviceBeginsAnew(int from, int length)
    {
        Close(await SignedIn("a"));
        var content = await File.ReadAllBytesAsync(CloudFile);
        content.AsSpan(from, length).Fill(0x5A);
        await File.WriteAllBytesAsync(CloudFile, content);
        Assert.NotNull((await SignedIn("a")).Accounts.CurrentUser);
        Assert.Equal(content, await File.ReadAllBytesAsync(Directory.GetFiles(Folder, "cloud.db.damaged-*")[0]));
    }
}
