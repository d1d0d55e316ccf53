namespace Tests.ModelTests;

public class ItemContentTests
{
    private const string ItemSetFilePath = "items/spawners-and-products.json";

    [Fact]
    public void TheItemsOfTheGameHaveNoErrors() => Assert.Empty(FindItemErrors());

    [Theory]
    // The price of the last level is missing.
    [InlineData(ItemSetFilePath, "\"Prices\": [1, 1, 2, 3]", "\"Prices\": [1, 1, 2]", "needs a price")]
    // A spawner has become an item that gives nothing.
    [InlineData(ItemSetFilePath, "\"Kind\": \"AutoSpawner\"", "\"Kind\": \"Plain\"", "chain 5: the last item of set 50 must be a spawner")]
    // The name of a field is misspelt.
    [InlineData(ItemSetFilePath, "\"RemoveLevel\"", "\"RemoveLevle\"", "RemoveLevle")]
    // An item chain contains an unknown set.
    [InlineData("items/chains.json", "[31, 32]", "[31, 33]", "there is no set 33")]
    // The list of discovery boxes contains make-up.
    [InlineData("board/main-board.json", "[201,", "[11,", "Discovery box 11 must be a perishable spawner")]
    // A text belongs to level 10 of a set with nine levels.
    [InlineData("texts/en/items.json", "key_item_11_9", "key_item_11_10", "No item or booster uses the text key_item_11_10")]
    public void AMistakeInAContentFileIsReported(string file, string text, string mistake, string error)
    {
        using var copy = new ContentFolderCopy();
        copy.WriteFile(file, Assets.ReadText(file).Replace(text, mistake));
        Assert.Contains(FindItemErrors(), found => found.Contains(error));
    }

    private static List<string> FindItemErrors()
    {
        using var game = new HeadlessGame();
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
