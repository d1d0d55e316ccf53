/*
 * Checks a loaded save and fills its gaps, so that later code can rely on its main parts.
 * HoldsAPlayer and IsWhole only look; Mend changes the record in place and needs one whose User is
 * present. It first replaces missing main parts, then walks through the whole record for null
 * entries in lists. Both steps pass their changes through New, which gathers the names for a
 * single warning at the end.
 */
using System.Collections;
using System.Reflection;

namespace VevazAzovaz.Model;

/// <summary>What a saved record must hold before the game builds on it, and what takes the place of a part that got lost.</summary>
public sealed class RecordRepair
{
    /// <summary>
    /// Shared by all repairs, so the fields of a type are looked up by reflection only once.
    /// </summary>
    private static readonly Dictionary<Type, FieldInfo[]> Fields = [];

    private readonly List<string> _changes = [];

    public static bool HoldsAPlayer(BoardEntity? record) => record?.User != null;

    public static bool IsWhole(BoardEntity? record) =>
        record
            is {
                Positions: not null,
                Meta: not null,
                Settings: not null,
                Inventory: not null,
                BoardTask: not null,
                User: { ActiveRewards: not null, Boosters: not null, Level: >= 1 }
            };

    /// <summary>A missing part becomes a new player's, and entries without content go. What changed is logged.</summary>
    public static void Mend(BoardEntity record, BoardData board)
    {
        var repair = new RecordRepair();
        repair.Complete(record, record.User, board);
        repair.DropEmptyEntries(record, "");
        if (repair._changes.Count > 0)
            LogManager.LogWarningAll($"The saved record was mended: {string.Join(", ", repair._changes)}");
    }

    private void Complete(BoardEntity record, UserEntity user, BoardData board)
    {
        // The text is built before the assignment, so the log shows the bad level, such as "Level
        // 0", while 1 is stored.
        if (user.Level < 1)
            user.Level = New($"{nameof(user.Level)} {user.Level}", 1);
        // The right side of ??= runs only for a null part, so New logs just what was really
        // replaced.
        record.Positions ??= New<List<BoardPositionEntity>>(nameof(record.Positions), []);
        record.Meta ??= New(nameof(record.Meta), new MetaEntity(board));
        record.Settings ??= New(nameof(record.Settings), new SettingsEntity());
        record.Inventory ??= New(nameof(record.Inventory), new InventoryEntity(board));
        record.BoardTask ??= New(nameof(record.BoardTask), new BoardTaskEntity(true));
        record.FeatureEntity ??= New(nameof(record.FeatureEntity), FeatureEntity.GetFeatureEntity());
        user.ActiveRewards ??= New<List<RewardEntity>>(nameof(user.ActiveRewards), []);

        // A booster is found by its place. One that an older version lacked could be won, but not kept.
        if (user.Boosters?.Contains(null!) == false && user.Boosters.Count >= board.BoosterItemList.Count)
            return;
        // Kept aside because InitBoosters fills the user's list anew. It may be null, in which
        // case the fresh boosters all stay.
        var saved = New(nameof(user.Boosters), user.Boosters);
        user.InitBoosters(board);
        // Goes by place: saved [A, null] and fresh [a, b, c] give [A, b, c].
        user.Boosters = [.. user.Boosters!.Select((fresh, index) => saved?.ElementAtOrDefault(index) ?? fresh)];
    }

    /// <summary>
    /// Notes the name and hands the value back unchanged, so that logging fits inside an assignment
    /// or a call.
    /// </summary>
    private T New<T>(string name, T part)
    {
        _changes.Add(name);
        return part;
    }

    /// <summary>
    /// Calls itself for what it finds inside a part and keeps no note of where it has been, so the
    /// walked fields must not lead back to a part that contains them.
    /// </summary>
    private void DropEmptyEntries(object part, string name)
    {
        switch (part)
        {
            // Must stand before the IList case, which would match this list too and remove empty
            // cells, moving later ones to a wrong place.
            case List<BoardPositionEntity> positions:
                // A cell is found by its place, too. The board puts the right coordinates in.
                for (var i = 0; i < positions.Count; i++)
                {
                    var position = positions[i] ??= New($"{name} {i}", new BoardPositionEntity());
                    position.Cell ??= New($"{name} {i} {nameof(position.Cell)}", new CellEntity(position.Index));
                    if (position.Item != null)
                        DropEmptyEntries(position.Item, nameof(position.Item));
                }
                break;
            case IList list:
                // Runs backwards, so a removal shifts only entries already visited: in [a, null,
                // b], b is seen before it moves to index 1.
                for (var i = list.Count - 1; i >= 0; i--)
                {
                    // An array keeps its null, since RemoveAt throws on a list of fixed size.
                    if (list[i] is { } entry)
                        DropEmptyEntries(entry, name);
                    else if (!list.IsFixedSize)
                        list.RemoveAt(New($"{name} {i}", i));
                }
                break;
            // Null values stay under their keys; only the content of the others is searched.
            case IDictionary map:
                foreach (var value in map.Values)
                    if (value != null)
                        DropEmptyEntries(value, name);
                break;
            default:
                foreach (var field in PartsOf(part.GetType()))
                    if (field.GetValue(part) is { } value)
                        DropEmptyEntries(value, field.Name);
                break;
        }
    }

    /// <summary>The fields that can hold a list, at whatever depth.</summary>
    private static FieldInfo[] PartsOf(Type type)
    {
        if (Fields.TryGetValue(type, out var known))
            return known;
        // Types from other assemblies get no fields, which ends the walk at strings and numbers.
        // Properties are not searched, only public instance fields.
        return Fields[type] = IsOurs(type)
            ? [.. type.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => CanHoldParts(field.FieldType))]
            : [];

        static bool IsOurs(Type type) =>
            type.Assembly == typeof(BoardEntity).Assembly && !type.IsEnum && !type.IsAssignableTo(typeof(Delegate));

        // Looks into type arguments at any depth: List<BoardPositionEntity> qualifies, List<int>
        // does not, so plain number lists are skipped.
        static bool CanHoldParts(Type type) =>
            IsOurs(type) || (type.IsAssignableTo(typeof(IEnumerable)) && type.GetGenericArguments().Any(CanHoldParts));
    }
}
