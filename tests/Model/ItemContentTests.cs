using Tests.EngineTests;

namespace Tests.ModelTests;

public class ItemContentTests
{
    private const string Sets = "items/spawners-and-products.json";

    [Fact]
    public void TheItemsAreSound() => Assert.Empty(Faults());

    [Theory]
    [InlineData(Sets, "\"Prices\": [1, 1, 2, 3]", "\"Prices\": [1, 1, 2]", "needs a price")]
    [InlineData(Sets, "\"Kind\": \"AutoSpawner\"", "\"Kind\": \"Plain\"", "chain 5: the last item of set")]
    [InlineData(Sets, "\"RemoveLevel\"", "\"RemoveLevle\"", "RemoveLevle")]
    [InlineData("items/chains.json", "[31, 32]", "[31, 33]", "there is no set 33")]
    [InlineData("board/main-board.json", "[201,", "[11,", "Discovery box 11")]
    [InlineData("texts/en/items.json", "key_item_11_9", "key_item_11_10", "No item or booster uses the text key_item_11_10")]
    public void ABrokenFileIsFound(string file, string sound, string broken, string fault)
    {
        using var copy = new ContentCopy();
        copy.Write(file, Assets.ReadText(file).Replace(sound, broken));
        Assert.Contains(Faults(), found => found.Contains(fault));
    }

    private static List<string> Faults()
    {
        using var bench = new HeadlessEngine();
        try
        {
            return
            [
                .. ItemChecks.FindItemSetErrors(),
                .. ItemChecks.FindItemChainErrors(),
                .. ItemChecks.FindMainBoardErrors(),
                .. ItemChecks.FindMissingAndUnusedTexts(),
            ];
        }
        catch (JsonException failure)
        {
            return [failure.Message];
        }
    }
}
