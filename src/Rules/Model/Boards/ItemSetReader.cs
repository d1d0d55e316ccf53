/*
 * Turns a JSON array of item sets into objects and registers them with a board. Because the
 * serializer rejects unknown members, the reader first takes out of each JSON object the
 * properties that it interprets itself, then deserializes the rest. Each entry in a set's levels
 * yields one or more items, which get their defaults from the set before the JSON is applied. The
 * items have no board until AddItemSetsToBoard is called with the result.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads a file of item sets. The format is described in content/items/README.md.</summary>
internal static class ItemSetReader
{
    /// <summary>Throws if a file contains an unknown member, so that the content check finds misspelled names.</summary>
    public static readonly JsonSerializer Serializer = new()
    {
        MissingMemberHandling = MissingMemberHandling.Error,
        Converters = { new SpriteJsonConverter(), new ColorJsonConverter() },
    };

    /// <summary>
    /// Puts a set marked "Main" or "Variant" into that dictionary only, and a set with any other
    /// name or none into both. Both dictionaries then share the same set object, so a change to it
    /// shows in either.
    /// </summary>
    public static void AddItemSetsToBoard(List<(BoardItemSetData Set, string? Dictionary)> itemSets, BoardData board)
    {
        foreach (var (set, dictionary) in itemSets)
        {
            set.Items.ForEach(item => item.Board = board);
            if (dictionary != "Variant")
                board.BoardItemDictionary.Add(set.SetID, set);
            if (dictionary != "Main")
                board.BoardItemDictionaryVariant.Add(set.SetID, set);
        }
    }

    public static List<(BoardItemSetData Set, string? Dictionary)> ReadItemSetsAndBoardDictionaryNames(string json) =>
        [
            .. JArray
                .Parse(json)
                .Cast<JObject>()
                .Select(itemSet =>
                {
                    // Must come out before ReadItemSet, whose strict serializer would otherwise be
                    // handed this property.
                    var dictionary = (string?)RemoveAndGetProperty(itemSet, "Dictionary");
                    return (ReadItemSet(itemSet), dictionary);
                }),
        ];

    /// <summary>
    /// Changes the given object: a second call for the same name returns null.
    /// </summary>
    public static JToken? RemoveAndGetProperty(JObject json, string propertyName) =>
        json.Remove(propertyName, out var value) ? value : null;

    private static BoardItemSetData ReadItemSet(JObject json)
    {
        var levels = RemoveAndGetProperty(json, "Levels")!;
        var prices = RemoveAndGetProperty(json, "Prices");
        var jellyPrices = RemoveAndGetProperty(json, "JellyPrices");
        var set = json.ToObject<BoardItemSetData>(Serializer)!;
        // Without prices in the JSON, the set keeps the value it has after deserialization.
        if (prices != null)
            set.PriceGroup = new() { ItemPriceList = [.. prices.Values<int>()] };
        if (jellyPrices != null)
            set.JellyGroupData = new() { JellyPriceList = [.. jellyPrices.Values<int>()] };

        foreach (var levelJson in levels.Cast<JObject>())
        {
            var kind = (string?)RemoveAndGetProperty(levelJson, "Kind");
            // One entry can describe several consecutive levels: entries with counts 3 and 1 give
            // levels 1 to 3 and then 4.
            var count = (int?)RemoveAndGetProperty(levelJson, "Count") ?? 1;
            for (int i = 0; i < count; i++)
                set.Items.Add(ReadItemOfNextLevel(set, kind, levelJson));
        }
        return set;
    }

    /// <summary>
    /// Relies on the caller adding each item to the set before asking for the next, since the level
    /// is derived from the number of items so far.
    /// </summary>
    private static BoardItemData ReadItemOfNextLevel(BoardItemSetData set, string? kind, JObject json)
    {
        var item = CreateItemDataOfKind(kind) ?? throw new JsonException($"'{kind}' is not a valid Kind of item, in set {set.SetID}");
        item.SetID = set.SetID;
        item.Level = set.Items.Count + 1;
        item.FeatureID = set.FeatureID;
        item.Name = $"{set.Name} {item.Level}";
        // Uses the item's own text form, so it is built after the fields above are filled in.
        item.Picture = $"items/{item}";
        // Comes last so that values in the JSON override the defaults above. Each item gets a new
        // reader, because a reader is used up after one pass over the JSON that repeated levels
        // share.
        Serializer.Populate(json.CreateReader(), item);
        return item;
    }

    /// <summary>
    /// Matches the exact spelling, including case. Null, for a missing or unknown kind, makes the
    /// caller throw with the set's ID.
    /// </summary>
    private static BoardItemData? CreateItemDataOfKind(string? kind) =>
        kind switch
        {
            "Plain" => new PlainBoardItem(),
            "Spawner" => new TapSpawnerBoardItem(),
            "AutoSpawner" => new AutoSpawnerBoardItem(),
            "Perishable" => new PerishableSpawnerBoardItem(),
            "SurpriseBox" => new SurpriseBoxBoardItem(),
            "Chest" => new ChestBoardItem(),
            "LevelBasedChest" => new PlayerLevelBasedChestBoardItem(),
            "RewardHolder" => new RewardDisplayBoardItem(),
            "StaticInteractable" => new ImmovableBoardItem(),
            "TaskSupportChest" => new TaskSupportChestBoardItem(),
            "PickBox" => new PickBoxBoardItem(),
            "DailyChallengePickBox" => new DailyChallengePickBoxBoardItem(),
            "Progressive" => new MachineBoardItem(),
            "Collectable" => new CollectableBoardItem(),
            "Chargeable" => new ChargeableBoardItem(),
            "Charge" => new MachineChargeBoardItem(),
            "EventCurrency" => new EventCurrencyBoardItem(),
            "CardPack" => new CardPackBoardItem(),
            _ => null,
        };

    internal sealed class SpriteJsonConverter : JsonConverter<Sprite>
    {
        /// <summary>
        /// A JSON null, or any other value that is not text, gives no sprite.
        /// </summary>
        public override Sprite? ReadJson(
            JsonReader reader,
            Type objectType,
            Sprite? existingValue,
            bool hasExistingValue,
            JsonSerializer serializer
        ) => reader.Value is string name ? Sprite.Get(name) : null;

        public override void WriteJson(JsonWriter writer, Sprite? value, JsonSerializer serializer) => writer.WriteValue(value?.Name);
    }

    internal sealed class ColorJsonConverter : JsonConverter<Color>
    {
        /// <summary>
        /// Accepts only text; the cast throws on a number.
        /// </summary>
        public override Color ReadJson(
            JsonReader reader,
            Type objectType,
            Color existingValue,
            bool hasExistingValue,
            JsonSerializer serializer
        ) => Color.Parse((string)reader.Value!);

        public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) => writer.WriteValue(value.ToString());
    }
}
