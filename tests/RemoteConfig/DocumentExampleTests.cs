/*
 * Collects the JSON examples from Markdown documents and plays the game with each of them.
 * Examples finds them with a regular expression and passes the document, the record name and the
 * JSON to the test. The test looks up in Sights where the number is visible, reads it once with
 * the usual content, then writes the example into a copy of the content and reads it again as
 * several players. The numbers seen must be those of the example.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

/// <summary>The documents' examples do what they say. One is JSON that follows the name of its record, in the same paragraph or right below it.</summary>
public sealed partial class ExampleTests
{
    private const int MostPlayers = 12;

    /// <summary>The number that an example is about, where players look for it, and what they read there.</summary>
    private static readonly Dictionary<string, (string Number, string Button, Func<int> Read)> Sights = new()
    {
        ["qr_energy_refill_config"] = ("InitialCost", "EnergyPanel", () =>
            int.Parse(PopupManager.FindActivePopup<EnergyPopup>()!.RefillGemAmountText.Text)
        ),
        ["qr_shop_config"] = ("PriceCent", "GemPanel", () =>
            Node.Root.GetComponentInChildren<ShopGemsSection>()!.Node.GetComponentsInChildren<PurchaseButton>(activeOnly: true).Min(CentsOn)
        ),
    };

    public static TheoryData<string, string, string> Examples
    {
        get
        {
            var examples = new TheoryData<string, string, string>();
            foreach (string folder in (string[])["docs", "content", "packs", "art"])
            foreach (string file in Directory.EnumerateFiles(Path.Combine(Assets.Root, folder), "*.md", SearchOption.AllDirectories))
            {
                string text = File.ReadAllText(file);
                foreach (Match example in Example.Matches(text))
                {
                    // The reader gets the text from the opening brace to the end of the document.
                    // JObject.Load stops at the matching brace, so the pattern need not find the
                    // end.
                    using var json = new JsonTextReader(new StringReader(text[example.Groups["json"].Index..]));
                    examples.Add(
                        Path.GetRelativePath(Assets.Root, file),
                        example.Groups["record"].Value,
                        JObject.Load(json).ToString(Formatting.None)
                    );
                }
            }
            return examples;
        }
    }

    [Theory]
    [MemberData(nameof(Examples))]
    public void PlayersSeeTheNumbersOfAnExample(string document, string record, string json)
    {
        Assert.True(Sights.TryGetValue(record, out var sight), $"{document}: say above where a player sees what {record} changes");
        var example = JObject.Parse(json);
        var told = example
            .Descendants()
            .OfType<JProperty>()
            .Where(member => member.Name == sight.Number)
            .Select(member => (int)member.Value);
        // Must be read before the content copy exists, or the example would be compared with
        // itself.
        int usual = Look(player: 0);
        using var content = new ContentCopy();
        // An example may be a whole feature with rules or just a config, which then gets a single
        // rule.
        var rules = example["Rules"] ?? new JArray(new JObject { ["Force"] = example });
        content.Write($"service/default/{record}.json", new JObject { ["Rules"] = rules }.ToString());

        // Rules are for some of them only.
        var seen = new HashSet<int>();
        for (int player = 0; player < MostPlayers && !seen.SetEquals(told); player++)
            seen.Add(Look(player));

        // A number that is not in the example, seen by one player, keeps the sets different and
        // fails here.
        Assert.Equal(told.Order(), seen.Order());
        Assert.NotEqual([usual], seen);

        int Look(int player)
        {
            using var game = new HeadlessGame(seed: player + 1);
            HeadlessEngine.SetPaymentStoreOpen(true);
            game.ReturnAt(player % 2 == 0 ? 9 : 12);
            game.RunFor(3);
            game.Tap(sight.Button);
            game.RunFor(3);
            // Another price takes nothing out of the shop, though a switch that the record leaves out is off.
            Assert.True(IAPController.Instance!.ShopOfferManager.IsOutOfEnergyPackActive());
            return sight.Read();
        }
    }

    /// <summary>
    /// Between the name and the brace there may be no other qr_ name, brace, vertical bar or blank
    /// line, except a blank line directly before a json block. The nearest name therefore owns the
    /// example.
    /// </summary>
    [GeneratedRegex(@"\b(?<record>qr_\w+)(?:(?!\n\n(?!```json)|qr_)[^{|])*(?<json>\{)")]
    private static partial Regex Example { get; }

    /// <summary>
    /// Keeps the digits alone, so "$4.99" gives 499.
    /// </summary>
    private static int CentsOn(PurchaseButton button) =>
        int.Parse(string.Concat(button.Node.GetComponentInChildren<Label>()!.Text.Where(char.IsDigit)));
}
