/*
 * Checks that a key is split at its underscore: a part that is no number becomes 0, and both
 * become 0 unless there are exactly two parts.
 */
namespace RulesTests;

public class ItemKeyConverterTests
{
    [Theory]
    [InlineData("12_3", 12, 3)]
    [InlineData(" 12 _3", 12, 3)]
    [InlineData("ab_3", 0, 3)]
    [InlineData("12_3_4", 0, 0)]
    [InlineData("123", 0, 0)]
    [InlineData(null, 0, 0)]
    public void InvalidPartsOfAnItemKeyAreReadAsZero(string? key, int set, int level) =>
        Assert.Equal(new ItemInfo(set, level), ItemKeyConverter.ParseItemInfo(key));
}
