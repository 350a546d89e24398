using Tamsil.Theory;

namespace Spare.Tests;

public sealed class CombinatoricsTests
{
    [Fact]
    public void TheFirstItemChangesSlowest() => Assert.Equal(
        ["00", "01", "10", "11"],
        Combinatorics.CartesianCombinations("01", 2).Select(static drawn => string.Concat(drawn)));
}
