/*
 * Checks that the config examples in Markdown documents change what players see. ConfigExamples
 * yields one test case per example, with its document, config key and JSON. The test reads the
 * visible number without the example, writes the example to a temporary content folder, and reads
 * the number again in new games for up to MaxPlayersTestedPerExample players.
 * VisibleNumbersByConfigKey connects the two sides: it names the JSON member to collect and the
 * place in the game to read.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>Config examples in the documents must work. An example is JSON in or right below the paragraph that names its config.</summary>
public sealed partial class DocumentedConfigExampleTests
{
    private const int MaxPlayersTestedPerExample = 12;

    /// <summary>
    /// The member that the examples change, the button that opens a popup with its number, and a function that reads the number.
    /// </summary>
    private static readonly Dictionary<string, (string ConfigMember, string Button, Func<int> Read)> VisibleNumbersByConfigKey = new()
    {
        ["qr_energy_refill_config"] = ("InitialCost", "EnergyPanel", () =>
            int.Parse(PopupManager.FindActivePopup<EnergyPopup>()!.RefillGemPriceText.Text)
        ),
        ["qr_shop_config"] = ("PriceCent", "GemPanel", () =>
            Node
                .Root.GetComponentInChildren<ShopGemsSection>()!
                .Node.GetComponentsInChildren<PurchaseButton>(activeOnly: true)
                .Min(ReadPriceCents)
        ),
    };

    public static TheoryData<string, string, string> ConfigExamples
    {
        get
        {
            var examples = new TheoryData<string, string, string>();
            foreach (string folder in (string[])["docs", "content", "packs", "art"])
            foreach (string file in Directory.EnumerateFiles(Path.Combine(Assets.RootFolder, folder), "*.md", SearchOption.AllDirectories))
            {
                string text = File.ReadAllText(file);
                foreach (Match example in ConfigExamplePattern.Matches(text))
                {
                    // Reading starts at the brace that the pattern found and ends when
                    // JObject.Load has closed that object, so nested braces and the text behind
                    // the example do no harm.
                    using var json = new JsonTextReader(new StringReader(text[example.Groups["json"].Index..]));
                    examples.Add(
                        Path.GetRelativePath(Assets.RootFolder, file),
                        example.Groups["record"].Value,
                        JObject.Load(json).ToString(Formatting.None)
                    );
                }
            }
            return examples;
        }
    }

    [Theory]
    [MemberData(nameof(ConfigExamples))]
    public void NumbersInDocumentedConfigExamplesAppearInTheGame(string document, string configKey, string json)
    {
        Assert.True(
            VisibleNumbersByConfigKey.TryGetValue(configKey, out var visibleNumber),
            $"{document} has an example of {configKey}. Add to {nameof(VisibleNumbersByConfigKey)} where players see what it changes"
        );
        // The numbers are collected at any depth, so an example with several rules contributes the
        // number of each rule.
        var example = JObject.Parse(json);
        var numbersInExample = example
            .Descendants()
            .OfType<JProperty>()
            .Where(member => member.Name == visibleNumber.ConfigMember)
            .Select(member => (int)member.Value);
        // Has to run before ContentFolderCopy is created and changed, because it is the number to
        // compare with.
        int numberWithoutExample = ReadNumberAsPlayer(playerNumber: 0);
        using var content = new ContentFolderCopy();
        // A bare config is wrapped in one rule without a condition. An example that already has
        // rules keeps them.
        var rules = example["Rules"] ?? new JArray(new JObject { ["Force"] = example });
        content.WriteFile($"service/default/{configKey}.json", new JObject { ["Rules"] = rules }.ToString());

        // Some rules apply only to some players, so several players try each example.
        var numbersInGame = new HashSet<int>();
        // Ends early once all numbers of the example were seen. A number from outside the example
        // can no longer leave the set, so the loop then runs to its limit and the comparison below
        // fails.
        for (int number = 0; number < MaxPlayersTestedPerExample && !numbersInGame.SetEquals(numbersInExample); number++)
            numbersInGame.Add(ReadNumberAsPlayer(number));

        Assert.Equal(numbersInExample.Order(), numbersInGame.Order());
        // An example that merely repeats the usual number would show nothing, so it fails.
        Assert.NotEqual([numberWithoutExample], numbersInGame);

        int ReadNumberAsPlayer(int playerNumber)
        {
            // One of the examples has a rule for players from level 10 on.
            int playerLevel = playerNumber % 2 == 0 ? 9 : 12;
            // The seed differs per player, from 1 to 12, and the level alternates between 9 and
            // 12, so rules for a level and rules for a share of the players can both take effect.
            using var game = new HeadlessGame(seed: playerNumber + 1);
            HeadlessGame.SetPaymentStoreEnabled(true);
            game.StartAtLevel(playerLevel);
            game.RunFor(3);
            game.Tap(visibleNumber.Button);
            game.RunFor(3);
            // The example must not remove anything from the shop.
            Assert.True(IAPController.Instance!.ShopOfferManager.CanOfferOutOfEnergyPack());
            return visibleNumber.Read();
        }
    }

    /// <summary>
    /// "qr_a and qr_b {" belongs to qr_b, because the text between name and brace may not contain
    /// another qr_ name. A vertical bar ends the search too, and so does a blank line unless a json
    /// block follows it.
    /// </summary>
    [GeneratedRegex(@"\b(?<record>qr_\w+)(?:(?!\n\n(?!```json)|qr_)[^{|])*(?<json>\{)")]
    private static partial Regex ConfigExamplePattern { get; }

    /// <summary>
    /// Expects a price with two decimals: "$0.99" becomes "099" and then 99. A label without digits
    /// makes int.Parse throw.
    /// </summary>
    private static int ReadPriceCents(PurchaseButton button) =>
        int.Parse(string.Concat(button.Node.GetComponentInChildren<Label>()!.Text.Where(char.IsDigit)));
}
