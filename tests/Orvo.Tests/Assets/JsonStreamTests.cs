/*
 * Tests the JSON reader with lenient input, broken input, deep nesting and a stream. Lenient
 * results are compared as JSON text with a parsed expectation, so its spacing doesn't count.
 * SlowStream lies under the asynchronous read and checks on disposal that everything was consumed.
 */
using System.Text;
using Content.JsonStream;

namespace Orvo.Tests.Assets;

public sealed class JsonStreamTests
{
    /// <summary>
    /// Commas between values may be missing or doubled, as in [1,,2 3,], which gives three numbers.
    /// A key without a value before the closing brace is dropped, and reading ends with the first
    /// value, so the x after true is ignored.
    /// </summary>
    [Theory]
    [InlineData("[-2.5e1 ,true,\n\tfalse, null,{\"c\" : {}}]", "[-2.5e1,true,false,null,{\"c\":{}}]")]
    [InlineData("[1,,2 3,]", "[1,2,3]")]
    [InlineData("""{,"a":1,"b"}""", """{"a":1}""")]
    [InlineData("[01,+1,1e5]", "[1,1,1e5]")]
    [InlineData("truex", "true")]
    [InlineData("""  "tab\t, quote\", \u00e9 \ud83c\udfb8"  """, "\"tab\\t, quote\\\", é 🎸\"")]
    public void ReadsLenientJson(string text, string json) =>
        Assert.Equal(JsonNode.Parse(json).ToJson(), JsonStream.Read(new StringReader(text)).ToJson());

    [Theory]
    [InlineData("", "Unexpected end of JSON:0(0)")]
    [InlineData("\n\n  ?", "Unexpected character '?':2(3)")]
    [InlineData("tru", "Unexpected character: 0(3)")]
    [InlineData("1-2", "Invalid number '1-2': 0(3)")]
    [InlineData("\"cut", "Unexpected end of JSON:0(4)")]
    [InlineData("[1", "Unexpected end of JSON:0(2)")]
    [InlineData("""{"a":1""", "Unexpected character '\uffff': 0(6)")]
    [InlineData("""{"a" "b":1}""", "Expected value after key a: 0(5)")]
    [InlineData("""{"a",}""", "Unexpected character ',': 0(4)")]
    [InlineData(@"""\a""", "Unknown escape character a: 0(3)")]
    [InlineData(@"""\u00g0""", "Unexpected character 'g': 0(6)")]
    [InlineData(@"""\u00", "Unexpected end of stream while parsing unicode escape")]
    public void ReportsThePositionOfAnError(string text, string message) =>
        Assert.Equal(
            message, Assert.Throws<InvalidDataException>(() => JsonStream.Read(new StringReader(text))).Message);

    [Fact]
    public void LimitsNesting()
    {
        // A recursive reader without a limit would overflow the stack here, which ends the process
        // and can't be caught.
        Assert.Throws<InvalidDataException>(() => JsonStream.Read(new StringReader(new string('[', 1_000_000))));
        JsonStream.Read(new StringReader(string.Concat(new string('[', 256), new string(']', 256))));
    }

    [Fact]
    public async Task ReadsAStreamToItsEndAndClosesIt()
    {
        // The zeros after the JSON must be read too, 3 + 7 + 10,000 bytes in all.
        MemoryStream stream = new([.. Encoding.UTF8.Preamble, .. "{\"a\":1}"u8, .. new byte[10_000]]);
        Assert.Equal(1, (await JsonStream.ReadUtf8Async(new SlowStream(stream)))["a"].AsInt);
        Assert.False(stream.CanRead);
    }

    /// <summary>Returns one byte at a time, and reports its position when it is closed.</summary>
    private sealed class SlowStream(MemoryStream inner) : Stream
    {
        public override bool CanRead => true;
        public override bool CanSeek => false;
        public override bool CanWrite => false;
        public override long Length => inner.Length;
        public override long Position { get => inner.Position; set => inner.Position = value; }
        public override int Read(byte[] buffer, int offset, int count) =>
            inner.Read(buffer, offset, Math.Min(count, 1));
        public override void Flush() { }
        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();
        public override void SetLength(long value) => throw new NotSupportedException();
        public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

        protected override void Dispose(bool disposing)
        {
            // Length and Position can't be read once inner is closed, so the check comes first.
            Assert.Equal(inner.Length, inner.Position);
            inner.Dispose();
        }
    }
}
