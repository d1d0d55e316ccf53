using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The features that ship with the game in content/service: one file for each, named after its key.</summary>
public sealed class ConfigPack
{
    public const string DefaultProfile = "default";

    // Inside a forced value this names a built-in record, or what the default profile forces. The other members then replace a few of its
    // own, or a part of one: "Prices.First" or "Days[2]". "Days[+]" adds to a list, one entry or several.
    private const string BaseMember = "$base",
        Added = "[+]";

    /// <param name="profile">A folder whose rules come before those of the default profile. Without any, it switches a feature off.</param>
    public ConfigPack(string profile)
    {
        foreach (var path in Assets.List("service", "*.json").OrderBy(path => ProfileOf(path) != DefaultProfile))
        {
            if (ProfileOf(path) != DefaultProfile && ProfileOf(path) != profile)
                continue;
            var (key, (record, changedAt)) = (Path.GetFileNameWithoutExtension(path), Read(path));
            if (Features.TryGetValue(key, out var usual) && record["Rules"] is JArray { Count: > 0 })
            {
                record = record.DeepClone();
                ((JArray)record["Rules"]!).Merge(usual.Record["Rules"]);
                changedAt = Math.Max(changedAt, usual.ChangedAt);
            }
            Features[key] = (record, changedAt);
        }
    }

    /// <summary>Each feature in the service's own format, with the Unix milliseconds of its last change. A record is shared: never change it.</summary>
    public Dictionary<string, (JToken Record, long ChangedAt)> Features { get; } = [];

    /// <summary>The default one comes first.</summary>
    public static IEnumerable<string> Profiles =>
        Assets.List("service", "*.json").Select(ProfileOf).Distinct().OrderBy(profile => profile != DefaultProfile);

    /// <summary>What the default profile makes of a feature. It is shared: never change it.</summary>
    /// <exception cref="JsonException">As of <see cref="Read"/>.</exception>
    public static JObject? FindForced(string key) => FindForced(key, []).Record;

    /// <exception cref="JsonException">It is malformed, or builds on what does not exist.</exception>
    public static (JToken Record, long ChangedAt) Read(string path) => Fill(Assets.Tree(path), ChangedAt(path), []);

    /// <param name="heirs">The records that are being filled from each other.</param>
    private static (JObject? Record, long ChangedAt) FindForced(string key, string[] heirs)
    {
        if (!Assets.Exists(PathOf(key)) || Assets.Tree(PathOf(key)).SelectToken("Rules[0]") is not JObject rule)
            return default;
        if (heirs.Contains(key))
            throw new JsonException($"{key} begins with itself");
        var (filled, changedAt) = Fill(rule, ChangedAt(PathOf(key)), [.. heirs, key]);
        return (filled["Force"] as JObject, changedAt);
    }

    private static (JToken Record, long ChangedAt) Fill(JToken record, long changedAt, string[] heirs)
    {
        if (!BasedIn(record).Any())
            return (record, changedAt);
        record = record.DeepClone();
        foreach (var value in BasedIn(record).ToList())
        {
            var name = (string)value[BaseMember]!;
            var builtIn = DefaultRecords.PathOf(name);
            var (original, originalChangedAt) = Assets.Exists(builtIn)
                ? (Assets.Tree(builtIn) as JObject, ChangedAt(builtIn))
                : FindForced(name, heirs);
            if (original is null)
                throw new JsonException($"there is no record {name} to begin with");
            value.Remove(BaseMember);
            foreach (var member in original.Properties())
                if (value.GetValue(member.Name, StringComparison.OrdinalIgnoreCase) == null)
                    value.Add(member.Name, member.Value);
            foreach (var part in value.Properties().Where(member => member.Name.IndexOfAny(['.', '[']) >= 0).ToList())
            {
                part.Remove();
                if (part.Name.EndsWith(Added, StringComparison.Ordinal))
                    AddTo(Find(value, part.Name[..^Added.Length]), part, name);
                else
                    Replace(value, part, name);
            }
            changedAt = Math.Max(changedAt, originalChangedAt);
        }
        return (record, changedAt);
    }

    private static void Replace(JObject record, JProperty part, string name)
    {
        if (Find(record, part.Name) is { } known)
        {
            known.Replace(part.Value);
            return;
        }
        // What is 0 or off there may be left out, but not an entry of a list.
        var dot = part.Name.EndsWith(']') ? -1 : part.Name.LastIndexOf('.');
        if (dot < 1 || Find(record, part.Name[..dot]) is not JObject owner)
            throw new JsonException($"there is no {part.Name} to replace in {name}");
        var member = part.Name[(dot + 1)..];
        owner[owner.Property(member, StringComparison.OrdinalIgnoreCase)?.Name ?? member] = part.Value;
    }

    private static void AddTo(JToken? list, JProperty entries, string name)
    {
        if (list is not JArray known)
            throw new JsonException($"there is no list to add {entries.Name} to in {name}");
        foreach (var entry in entries.Value as JArray ?? [entries.Value])
            known.Add(entry);
    }

    private static JToken? Find(JObject record, string path)
    {
        try
        {
            return record.SelectToken(path);
        }
        catch (JsonException failure)
        {
            throw new JsonException($"{path} doesn't lead to one member: {failure.Message}");
        }
    }

    private static string PathOf(string key) => $"service/{DefaultProfile}/{key}.json";

    private static string ProfileOf(string path) => path.Split('/')[1];

    private static IEnumerable<JObject> BasedIn(JToken record) =>
        ((JObject)record).Descendants().OfType<JObject>().Where(value => value.ContainsKey(BaseMember));

    private static long ChangedAt(string path) =>
        new DateTimeOffset(File.GetLastWriteTimeUtc(Assets.PathOf(path))).ToUnixTimeMilliseconds();
}
