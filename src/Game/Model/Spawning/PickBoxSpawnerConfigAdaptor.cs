/*
 * Gives the three candidate lists of a pick box for the player's present level, looking the bucket
 * up anew at each call, so the answer can change when the player levels up.
 */
namespace RibbonRoom;

/// <summary>The candidates of one kind of pick box.</summary>
public class PickBoxSpawnerConfigAdaptor(string setIDLevel, PickBoxConfig config) : AdaptorBase(setIDLevel)
{
    public PickBoxSpawnerConfigAdaptor(BoardItemPickBox data)
        : this(
            data.GetStringValue(),
            new PickBoxConfig
            {
                PickBoxLevelBuckets =
                [
                    new()
                    {
                        // MaxLevel stays 0 here, so above level 0 this bucket is found through the
                        // fallback to the last one.
                        SpawnedItems1 = data.SpawnedItems1,
                        SpawnedItems2 = data.SpawnedItems2,
                        SpawnedItems3 = data.SpawnedItems3,
                    },
                ],
            }
        ) { }

    /// <summary>
    /// Relies on ascending MaxLevel: with buckets 10 and 20, level 10 gets the first, and levels 11
    /// and 25 the second.
    /// </summary>
    public PickBoxLevelBucket? GetPickBoxLevelBucket() =>
        config.PickBoxLevelBuckets.FirstOrDefault(bucket => bucket.MaxLevel >= Live.PlayerLevel)
        ?? config.PickBoxLevelBuckets.LastOrDefault();

    public List<SpawnedItem> GetSpawnedItems1() => GetPickBoxLevelBucket()?.SpawnedItems1 ?? [];

    public List<SpawnedItem> GetSpawnedItems2() => GetPickBoxLevelBucket()?.SpawnedItems2 ?? [];

    public List<SpawnedItem> GetSpawnedItems3() => GetPickBoxLevelBucket()?.SpawnedItems3 ?? [];
}
