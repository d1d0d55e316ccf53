/*
 * Guards rules about saved times that a new field in the save could break. FindSavedFields walks
 * by reflection through the types reachable from PlayerSave, and SavedFields keeps the result for
 * two tests. One looks for possible times without the SavedTime attribute, the other for expiring
 * types without a backup place. The last test works on a real save instead and shifts a timer that
 * is nested deep inside it.
 */
using System.Reflection;

namespace RulesTests;

public sealed class SavedTimeTests : RulesTestBase
{
    /// <summary>Saved numbers that are durations, amounts or ids. All other saved numbers of type long must be times.</summary>
    private static readonly HashSet<string> FieldsWithoutTime =
    [
        "AbsenceMeasuredBySystemClock.ClockAheadBy",
        "AbsenceMeasuredBySystemClock.EndMovedBy",
        "AbsenceMeasuredBySystemClock.Milliseconds",
        "ConfiguredUnlimitedEnergyReward.Seconds",
        "CustomerTask.Interval",
        "ItemEntity.InventoryRemainingChargingTick",
        "ItemEntity.ShopRemainingChargingTick",
        "LevelTaskStatistics.BoardTimeSpentMs",
        "PendingPurchase.OfferRunId",
        "RaceBotConfig.UpdateIntervalMs",
        "SavedTasksEntity.CurrentLevelBoardTimeMs",
        "UnlimitedEnergyEntity.Duration",
        "WeightedValue.Value",
    ];

    private static readonly List<FieldInfo> SavedFields = FindSavedFields();

    private static List<FieldInfo> FindSavedFields()
    {
        List<FieldInfo> found = [];
        HashSet<Type> seen = [];
        AddFieldsOf(typeof(PlayerSave));
        return found;

        void AddFieldsOf(Type type)
        {
            // Types can contain themselves, as BoardWeekEntity does through PreviousRun. Without
            // this check the recursion would not end, and fields of a type used in several places
            // would be listed repeatedly.
            if (!seen.Add(type))
                return;
            // Unwraps collections before the namespace check below, which a List of tasks would
            // fail although its element type belongs to the save. GetElementType gives null for a
            // type without elements, and OfType drops that null.
            foreach (var contained in type.GetGenericArguments().Append(type.GetElementType()).OfType<Type>())
                AddFieldsOf(contained);
            if (type.Namespace != typeof(PlayerSave).Namespace || type.IsEnum)
                return;
            foreach (var field in InMemorySaveCopier.GetSavedFields(type))
            {
                found.Add(field);
                AddFieldsOf(field.FieldType);
            }
        }
    }

    /// <summary>
    /// The recursion into generic arguments also finds times in types such as List&lt;long&gt; or
    /// long?.
    /// </summary>
    private static bool CanContainTime(Type type) =>
        type == typeof(long) || type == typeof(DateTime) || type.GetGenericArguments().Any(CanContainTime);

    [Fact]
    public void EverySavedTimeSaysWhatHappensToItWhenTheClockChanges()
    {
        // The backing field of an auto-property is named like "<EndTime>k__BackingField". Trimming
        // "<" and cutting at ">" leaves "EndTime", while the name of a plain field stays as it is.
        // The result must match the "Type.Member" form used in FieldsWithoutTime.
        var unmarkedTimes = SavedFields
            .Where(field => CanContainTime(field.FieldType) && !field.IsDefined(typeof(SavedTimeAttribute)))
            .Select(field => $"{field.DeclaringType!.Name}.{field.Name.TrimStart('<').Split('>')[0]}")
            .Where(name => !FieldsWithoutTime.Contains(name))
            .Distinct();
        Assert.True(!unmarkedTimes.Any(), $"Mark these times with [SavedTime]: {string.Join(", ", unmarkedTimes)}");
    }

    /// <summary>The rules that restore expired things look for their backups there.</summary>
    [Fact]
    public void EverythingThatExpiresHasAPlaceForItsBackup()
    {
        // Counts both the type of a backup field and its generic arguments, so a single entity and
        // a list of entities are both accepted as a place.
        var typesWithBackup = typeof(ExpiredEntitiesBackup)
            .GetFields()
            .SelectMany(field => field.FieldType.GetGenericArguments().Append(field.FieldType));
        var expiringTypes = SavedFields
            .Select(field => field.DeclaringType!)
            .Where(type => type.IsAssignableTo(typeof(IExpiring)))
            .Distinct();
        Assert.Empty(expiringTypes.Except(typesWithBackup));
    }

    /// <summary>The previous run of a board week is kept inside the current one.</summary>
    [Fact]
    public void TimersMoveWithTheClockWhereverTheyAreInTheSave()
    {
        // The running timer must end at 1,000,000 - 5,000 = 995,000. An end time of 0 stands for a
        // stopped timer and must stay 0; shifting it would give -5,000.
        const long TimerEndMs = 1_000_000,
            ClockChangeMs = -5000;
        TaskSlotCooldown running = new() { EndTime = TimerEndMs },
            stopped = new() { EndTime = 0 };
        BoardWeekEntity previousRun = new() { BoardTask = new() { SlotCooldowns = [running, stopped] } };
        Player.BoardEventEntities = [new() { PreviousRun = previousRun }];
        new SavedTimers(Player).ShiftAllTimersByClockChange(ClockChangeMs);
        Assert.Equal(TimerEndMs + ClockChangeMs, running.EndTime);
        Assert.Equal(0, stopped.EndTime);
    }
}
