using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The features that ship with the game in content/service: one file for each, named after its key.</summary>
public sealed class ConfigProfile
{
    public const string DefaultProfile = "default";

    // Inside a forced value this names a built-in record, or what the default profile forces. The other members then replace a few of its
    // own, or a part of one: "Prices.First" or "Days[2]". "Days[+]" adds to a list, one entry or several.
    private const string BaseMemberName = "$base",
        AddToListSuffix = "[+]";

    /// <param name="profile">A folder whose rules come before those of the default profile. Without any, it switches a feature off.</param>
    public ConfigProfile(string profile)
    {
        foreach (var path in Assets.ListFiles("service", "*.json").OrderBy(path => GetProfileName(path) != DefaultProfile))
        {
            if (GetProfileName(path) != DefaultProfile && GetProfileName(path) != profile)
                continue;
            var (key, (record, changedAt)) = (Path.GetFileNameWithoutExtension(path), ReadFeature(path));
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
    public static IEnumerable<string> ProfileNames =>
        Assets.ListFiles("service", "*.json").Select(GetProfileName).Distinct().OrderBy(profile => profile != DefaultProfile);

    /// <summary>What the default profile makes of a feature. It is shared: never change it.</summary>
    /// <exception cref="JsonException">As of <see cref="ReadFeature"/>.</exception>
    public static JObject? FindForcedValue(string key) => FindForcedValue(key, []).Record;

    /// <exception cref="JsonException">It is malformed, or builds on what does not exist.</exception>
    public static (JToken Record, long ChangedAt) ReadFeature(string path) =>
        ApplyBaseRecords(Assets.ReadJsonTree(path), GetChangeTime(path), []);

    /// <param name="visitedKeys">The records that are being filled from each other.</param>
    private static (JObject? Record, long ChangedAt) FindForcedValue(string key, string[] visitedKeys)
    {
        if (!Assets.Exists(GetPath(key)) || Assets.ReadJsonTree(GetPath(key)).SelectToken("Rules[0]") is not JObject rule)
            return default;
        if (visitedKeys.Contains(key))
            throw new JsonException($"{key} begins with itself");
        var (filled, changedAt) = ApplyBaseRecords(rule, GetChangeTime(GetPath(key)), [.. visitedKeys, key]);
        return (filled["Force"] as JObject, changedAt);
    }

    private static (JToken Record, long ChangedAt) ApplyBaseRecords(JToken record, long changedAt, string[] visitedKeys)
    {
        if (!FindValuesWithBase(record).Any())
            return (record, changedAt);
        record = record.DeepClone();
        foreach (var value in FindValuesWithBase(record).ToList())
        {
            var name = (string)value[BaseMemberName]!;
            var builtIn = BuiltInConfigFiles.GetPath(name);
            var (original, originalChangedAt) = Assets.Exists(builtIn)
                ? (Assets.ReadJsonTree(builtIn) as JObject, GetChangeTime(builtIn))
                : FindForcedValue(name, visitedKeys);
            if (original is null)
                throw new JsonException($"there is no record {name} to begin with");
            value.Remove(BaseMemberName);
            foreach (var member in original.Properties())
                if (value.GetValue(member.Name, StringComparison.OrdinalIgnoreCase) == null)
                    value.Add(member.Name, member.Value);
            foreach (var part in value.Properties().Where(member => member.Name.IndexOfAny(['.', '[']) >= 0).ToList())
            {
                part.Remove();
                if (part.Name.EndsWith(AddToListSuffix, StringComparison.Ordinal))
                    AddToList(FindMember(value, part.Name[..^AddToListSuffix.Length]), part, name);
                else
                    ReplaceMember(value, part, name);
            }
            changedAt = Math.Max(changedAt, originalChangedAt);
        }
        return (record, changedAt);
    }

    private static void ReplaceMember(JObject record, JProperty part, string name)
    {
        if (FindMember(record, part.Name) is { } known)
        {
            known.Replace(part.Value);
            return;
        }
        // What is 0 or off there may be left out, but not an entry of a list.
        var dot = part.Name.EndsWith(']') ? -1 : part.Name.LastIndexOf('.');
        if (dot < 1 || FindMember(record, part.Name[..dot]) is not JObject owner)
            throw new JsonException($"there is no {part.Name} to replace in {name}");
        var member = part.Name[(dot + 1)..];
        owner[owner.Property(member, StringComparison.OrdinalIgnoreCase)?.Name ?? member] = part.Value;
    }

    private static void AddToList(JToken? list, JProperty entries, string name)
    {
        if (list is not JArray known)
            throw new JsonException($"there is no list to add {entries.Name} to in {name}");
        foreach (var entry in entries.Value as JArray ?? [entries.Value])
            known.Add(entry);
    }

    private static JToken? FindMember(JObject record, string path)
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

    private static string GetPath(string key) => $"service/{DefaultProfile}/{key}.json";

    private static string GetProfileName(string path) => path.Split('/')[1];

    private static IEnumerable<JObject> FindValuesWithBase(JToken record) =>
        ((JObject)record).Descendants().OfType<JObject>().Where(value => value.ContainsKey(BaseMemberName));

    private static long GetChangeTime(string path) =>
        new DateTimeOffset(File.GetLastWriteTimeUtc(Assets.GetPath(path))).ToUnixTimeMilliseconds();
}
