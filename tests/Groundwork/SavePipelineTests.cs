/*
 * Follows saves from the game's objects through the copy, the repair and the store to the file,
 * and back again. Most tests queue data at the SaveWorker, run the simulated clock past the write
 * interval and load the result through JsonUtils. Restarting the simulated process drops what was
 * not yet written, which shows what would survive a crash. The repair tests need no worker: they
 * parse JSON, run a MissingValueFiller over the object and compare the paths it reports.
 */
using System.Diagnostics;

namespace Tests.GroundworkTests;

/// <summary>
/// How the player's data gets to the disk: the data is copied, the copy is compressed in the background and stored under "enc_" and its
/// key, and the store is written at most every three seconds.
/// </summary>
public sealed class SavePipelineTests : IDisposable
{
    /// <summary>A little longer than the time between two writes to the disk.</summary>
    private const float SaveIntervalSeconds = 3.2f;

    /// <summary>Data with members of all kinds. Those of <see cref="Owner"/> are not saved.</summary>
    private sealed class TestSave
    {
        public int Round;
        public List<TestSaveLine> Lines = [];
        public Dictionary<string, List<int>> Groups = [];
        /// <summary>
        /// A tuple appears in JSON with the members Item1 and Item2, not with the names given here.
        /// </summary>
        public (string Name, TestSaveLine? Line) Pair;

        /// <summary>
        /// Lets a test point the object at itself. Without the attribute, this loop would end up in
        /// the JSON.
        /// </summary>
        [JsonIgnore]
        public TestSave? Owner;

        /// <summary>
        /// A private field is saved because of this attribute, so the copy and the repair must
        /// reach it too.
        /// </summary>
        [JsonProperty]
        private readonly TestSaveLine _marked = new();

        public TestSaveLine Favourite { get; set; } = new();

        public TestSaveLine GetMarkedLine() => _marked;
    }

    /// <summary>
    /// Part of TestSave, but most tests also use it as a small save of its own under "key".
    /// </summary>
    private sealed class TestSaveLine
    {
        public int Round;
        public Coordinate Cell = Coordinate.zero;
        public string? Trigger;
    }

    /// <summary>Data that cannot be saved while it is broken or contains itself.</summary>
    private sealed class DataThatCanFailToSave
    {
        public int Round;

        /// <summary>
        /// Pointing this at the object itself creates an endless loop of references, which makes
        /// copying fail.
        /// </summary>
        public DataThatCanFailToSave? Self;

        /// <summary>
        /// Makes the getter of Value throw, so the failure comes when the data is written as JSON.
        /// </summary>
        [JsonIgnore]
        public bool IsBroken;

        public int Value => IsBroken ? throw new InvalidOperationException("broken") : Round;
    }

    private readonly HeadlessEngine _bench = new();

    public SavePipelineTests()
    {
        // The engine already exists here, because field initializers run before the body of the
        // constructor. The tests then find the worker through SaveWorker.Instance.
        new Node().AddComponent<SaveWorker>();
    }

    private static SaveWorker Worker => SaveWorker.Instance!;

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ASnapshotDoesNotChangeWithItsOriginal()
    {
        var save = new TestSave
        {
            Lines = [new()],
            Groups = { ["a"] = [1] },
            Pair = ("p", new()),
        };
        save.Owner = save;
        var json = JsonUtils.SerializeWithRetries(save);

        // The changes below touch each level of the data: a list and its element, a tuple, a
        // property, a private field and a list inside a dictionary. A copy that shared any of
        // these objects with the original would change too.
        var snapshot = SaveSnapshot.Create(save);
        save.Lines[0].Round = 9;
        save.Lines.Add(new());
        save.Pair.Line!.Round = 9;
        save.Favourite.Round = 9;
        save.GetMarkedLine().Round = 9;
        save.Groups["a"][0] = 9;

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    private static (TestSave Save, IEnumerable<string> ChangedPaths) ReadAndRepair(string json)
    {
        var save = JsonUtils.Deserialize<TestSave>(json)!;
        var filler = new MissingValueFiller();
        // Repairs the object in place. The paths are sorted, so the tests do not depend on the
        // order in which members are visited.
        filler.FillPart(save);
        return (save, filler.ChangedPaths.Order(StringComparer.Ordinal));
    }

    [Fact]
    public void ImplausiblyHighAndLowNumbersOfASaveBecomeZero()
    {
        // A billion is already implausible in either direction, while 999,999,999 is still
        // accepted by the next test. Each number is judged alone: x of the cell becomes 0 and y
        // stays 4.
        var (save, changedPaths) = ReadAndRepair(
            """{ "Round": 1000000000, "Lines": [{ "Round": -1000000000, "Cell": { "x": 2000000000, "y": 4 } }] }"""
        );
        Assert.Equal(0, save.Round);
        Assert.Equal(0, save.Lines[0].Round);
        Assert.Equal(new(0, 4), save.Lines[0].Cell);
        Assert.Equal([".Lines[0].Cell.x", ".Lines[0].Round", ".Round"], changedPaths);
    }

    [Fact]
    public void PlausibleNumbersOfASaveAreNotChanged()
    {
        var (save, changedPaths) = ReadAndRepair(
            """{ "Pair": { "Item1": "p", "Item2": { "Round": -5 } }, "_marked": { "Round": 999999999 } }"""
        );
        Assert.Equal(-5, save.Pair.Line!.Round);
        Assert.Equal(999_999_999, save.GetMarkedLine().Round);
        Assert.Empty(changedPaths);
    }

    [Fact]
    public void TheHighestIntegerMeansUnlimitedAndIsNotChanged()
    {
        // This value of 2,147,483,647 lies above the limit of a billion and needs an exception of
        // its own.
        var (save, changedPaths) = ReadAndRepair($$"""{ "Lines": [{ "Round": {{int.MaxValue}} }] }""");
        Assert.Equal(int.MaxValue, save.Lines[0].Round);
        Assert.Empty(changedPaths);
    }

    [Fact]
    public void EmptyEntriesOfASaveAreRemovedFromListsAndDictionaries()
    {
        var (save, changedPaths) = ReadAndRepair(
            """{ "Lines": [null, { "Round": 1 }, null, { "Round": 2 }], "Groups": { "a": null, "b": [7] } }"""
        );
        // The remaining entries keep their order, and the reported paths name the indices 0 and 2
        // from before the removal.
        Assert.Equal([1, 2], save.Lines.Select(line => line.Round));
        Assert.Equal("b", Assert.Single(save.Groups).Key);
        Assert.Equal([".Groups.a", ".Lines[0]", ".Lines[2]"], changedPaths);
    }

    [Fact]
    public void AChangedPathHasTheIndexThatTheEntryHadBeforeEmptyEntriesWereRemoved()
    {
        var (_, changedPaths) = ReadAndRepair("""{ "Lines": [null, { "Round": 1000000000 }] }""");
        // The entry with the implausible number ends up at index 0 but is reported with its old
        // index 1.
        Assert.Equal([".Lines[0]", ".Lines[1].Round"], changedPaths);
    }

    [Fact]
    public void AMissingMemberOfASaveIsFilledUnlessItCanBeNull()
    {
        // Favourite is not nullable and gets a new object, whose Round is 0. Trigger is declared
        // as nullable, so its null is valid and not reported.
        var (save, changedPaths) = ReadAndRepair("""{ "Favourite": null, "Lines": [{ "Trigger": null }] }""");
        Assert.Equal(0, save.Favourite.Round);
        Assert.Null(save.Lines[0].Trigger);
        Assert.Equal([".Favourite"], changedPaths);
    }

    [Fact]
    public void EmptyEntriesAreFilledInListsWhoseOrderMatters()
    {
        var save = JsonUtils.Deserialize<TestSave>("""{ "Lines": [null, { "Round": 1 }, null, { "Round": 2 }] }""")!;
        // The predicate names the types whose entries are looked up by position. Their empty
        // entries are replaced by new objects instead of removed, so the entry with Round 1 stays
        // at index 1.
        new MissingValueFiller(isFoundByIndex: type => type == typeof(TestSaveLine)).FillPart(save);
        Assert.Equal([0, 1, 0, 2], save.Lines.Select(line => line.Round));
    }

    [Fact]
    public void ATextThatLooksLikeADateIsSavedUnchanged()
    {
        const string Json = """{"Force":{"Day":"2026-03-04T10:00:00+02:00"}}""";
        var rule = JsonUtils.Deserialize<ConfigSdk.FeatureRule>(Json)!;
        // A JSON reader that turned such a text into a date could write it back in another format
        // or time zone.
        Assert.Contains("\"2026-03-04T10:00:00+02:00\"", JsonUtils.SerializeWithRetries(rule));
    }

    [Fact]
    public void OnlyTheFirstSaveIsAlsoStoredUncompressed()
    {
        SaveRound(1);
        SaveRound(2);

        // The uncompressed value still holds round 1 after the second save, while loading prefers
        // the newer compressed one.
        Assert.Equal("""{"Round":1,"Cell":{"x":0,"y":0},"Trigger":null}""", Store.GetString("key"));
        Assert.Equal(2, LoadRound());
    }

    private const string CompressedSaveKey = "enc_key",
        UncompressedSaveKey = "key";

    [Fact]
    public void ADamagedSaveIsReplacedByItsLastGoodCopy()
    {
        SaveRound(1);
        SaveRound(2);
        Store.SetString(CompressedSaveKey, "not base64!");
        Store.Flush();
        // The damaged text has replaced the value of the key, so round 2 can come only from the
        // previous value that the store keeps.
        Assert.Equal(2, LoadRound());
        Assert.Contains(_bench.LogMessages, line => line.Contains("damaged"));
    }

    [Fact]
    public void IfBothCompressedCopiesOfASaveAreDamagedTheUncompressedFirstSaveIsLoaded()
    {
        SaveRound(1);
        SaveRound(2);
        DamageBothCompressedCopies();
        Assert.Equal(1, LoadRound());
    }

    /// <summary>The store keeps the previous value of a key, so the save must be overwritten twice.</summary>
    private static void DamageBothCompressedCopies()
    {
        // After the first flush, the previous value is still the good save. The second flush
        // replaces it with this damaged text, so no good compressed copy remains.
        Store.SetString(CompressedSaveKey, "not base64!");
        Store.Flush();
        Store.SetString(CompressedSaveKey, "");
        Store.Flush();
    }

    [Fact]
    public void IfAllCopiesOfASaveAreDamagedNothingIsLoaded()
    {
        SaveRound(1);
        SaveRound(2);
        DamageBothCompressedCopies();
        // Cuts the JSON off in the middle, which damages the last fallback as well.
        Store.SetString(UncompressedSaveKey, "{\"Round\":");
        Assert.Null(LoadRound());
    }

    [Fact]
    public void TheLastGoodSaveIsStillThereAfterTheNextWrite()
    {
        SaveRound(1);
        SaveRound(2);
        Store.SetString(CompressedSaveKey, "not base64!");
        Store.Flush();
        Assert.Equal(2, LoadRound());
        // Writing another key must not replace the kept good copy of the save with its damaged
        // value.
        Store.SetInt("other", 1);
        Store.Flush();
        Assert.Equal(2, LoadRound());
    }

    [Fact]
    public void SavingContinuesAfterTheClockIsSetBack()
    {
        SaveRound(1);
        // Sets the clock back by an hour. A worker that just compared times would then wait for
        // more than an hour until its next write.
        _bench.ShiftClock(-3600);
        SaveRound(2);

        // Loading after a restart proves that round 2 has reached the disk and not just the
        // memory.
        _bench.RestartProcess();
        Assert.Equal(2, LoadRound());
    }

    [Fact]
    public void DataThatCannotBeCopiedKeepsItsLastSaveAndDoesNotStopOtherSaves() =>
        AssertLastSaveIsKeptWhileDataCannotBeSaved(makeUnsavable: data => data.Self = data);

    /// <summary>
    /// Here the getter of Value throws while the JSON is written, unlike the loop of references in
    /// the test above.
    /// </summary>
    [Fact]
    public void DataThatCannotBeWrittenKeepsItsLastSaveAndDoesNotStopOtherSaves() =>
        AssertLastSaveIsKeptWhileDataCannotBeSaved(makeUnsavable: data => data.IsBroken = true);

    private void AssertLastSaveIsKeptWhileDataCannotBeSaved(Action<DataThatCanFailToSave> makeUnsavable)
    {
        var data = new DataThatCanFailToSave { Round = 1 };
        Assert.True(TrySave());
        data.Round = 2;
        // Round 2 is now the last good save, which has to outlast all the failures below.
        Assert.True(TrySave());

        data.Round = 3;
        makeUnsavable(data);
        Worker.QueueSave("other", new TestSaveLine { Round = 7 });
        // The result is false because one of the two saves failed. The other one must be written
        // nevertheless, as the check for round 7 shows.
        Assert.False(TrySave());
        // A save that has failed in the background does not count as successful later.
        Worker.QueueSave("key", data);
        _bench.RunFor(SaveIntervalSeconds);
        Assert.False(TrySave());
        Assert.Equal(2, ReadRoundFromDisk("key"));
        Assert.Equal(7, ReadRoundFromDisk("other"));

        (data.IsBroken, data.Self) = (false, null);
        // Once the data is intact again, the same key can be saved, so a failure does not block it
        // for good.
        Assert.True(TrySave());
        Assert.Equal(3, ReadRoundFromDisk("key"));
        Assert.Equal(7, ReadRoundFromDisk("other"));

        bool TrySave()
        {
            Worker.QueueSave("key", data);
            // Returns whether everything was saved, without waiting for the write interval.
            return Worker.SaveAllNow();
        }
    }

    [Fact]
    public void ASaveFromTheServerIsNotOverwrittenByQueuedSaves()
    {
        SaveRound(1);
        Worker.QueueSave("key", new TestSaveLine { Round = 2 });
        // The lock must hold off both the save that is already queued with round 2 and the later
        // one with round 3.
        JsonUtils.ReplaceSaveAndFlush("key", """{"Round":7}""", lockSave: true);
        SaveRound(3);
        Worker.SaveAllNow();

        _bench.RestartProcess();
        Assert.Equal(7, LoadRound());
    }

    [Fact]
    public void ValuesOfTheStoreAreLostInACrashBeforeTheNextWrite()
    {
        Store.SetInt("number", 5);
        Store.SetFloat("share", 0.5f);
        Store.SetString("word", "yes");
        // Nothing has flushed the store, so all three values are gone and the getters return their
        // defaults.
        _bench.RestartProcess();
        Assert.Equal(0, Store.GetInt("number"));
        Assert.Equal(0, Store.GetFloat("share"));
        Assert.Equal("", Store.GetString("word"));
    }

    [Fact]
    public void ValuesOfDataSaveWrapperAreWrittenAtOnceAndSurviveACrash()
    {
        DataSaveWrapper.SaveInt("number", 5);
        // Restarts after each single value. With one restart at the end, a later write could hide
        // that an earlier value was not written at once.
        _bench.RestartProcess();
        Assert.Equal(5, Store.GetInt("number"));

        DataSaveWrapper.SaveFloat("share", 0.5f);
        _bench.RestartProcess();
        Assert.Equal(0.5f, Store.GetFloat("share"));

        DataSaveWrapper.SaveString("word", "yes");
        _bench.RestartProcess();
        Assert.Equal("yes", Store.GetString("word"));
    }

    [Fact]
    public void AFailedWriteIsRepeated()
    {
        SaveRound(1);
        // A folder with the name of the temporary file makes the write fail.
        var obstacle = Directory.CreateDirectory(DataFiles.GetPath(Store.FileName + ".new"));
        // The write of round 2 fails because the store cannot create its temporary file.
        SaveRound(2);
        obstacle.Delete();
        // No new save is queued here, so the worker must repeat the failed write by itself.
        _bench.RunFor(SaveIntervalSeconds);

        _bench.RestartProcess();
        Assert.Equal(2, LoadRound());
    }

    [Fact]
    public void ManySavesAreWrittenToTheDiskOnlyEveryThreeSeconds()
    {
        // One save in every three frames makes 20 per second at 60 frames per second. The file may
        // thus lag 3 * 20 = 60 saves behind, plus 3 for the time that a write takes to start.
        const int SavesPerSecond = 20,
            Seconds = 30,
            SavesBetweenWrites = 3 * SavesPerSecond,
            Tolerance = 3;
        SaveRound(0);
        var before = Store.FlushCount;
        for (var round = 1; round <= Seconds * SavesPerSecond; round++)
        {
            Worker.QueueSave("key", new TestSaveLine { Round = round });
            _bench.RunFrames(3);
            // A crash would lose no more than the saves of three seconds.
            Assert.InRange(ReadRoundFromDisk("key"), round - SavesBetweenWrites - Tolerance, round);
        }
        // 30 seconds with a write every 3 seconds make 10 writes, and one more or less is
        // accepted.
        Assert.InRange(Store.FlushCount - before, Seconds / 3 - 1, Seconds / 3 + 1);
    }

    [Fact]
    public void ASaveThatCanWaitIsWrittenAfterAMinute()
    {
        SaveRound(0);
        var before = Store.FlushCount;
        Worker.QueueSave("key", new TestSaveLine { Round = 1 }, canWait: true);
        _bench.RunFor(55);
        Assert.Equal(0, Store.FlushCount - before);

        // A later save that can wait does not postpone the first one.
        Worker.QueueSave("key", new TestSaveLine { Round = 2 }, canWait: true);
        // 65 seconds have now passed since the first save but only 10 since the second. If the
        // second had restarted the wait, nothing would be written yet.
        _bench.RunFor(10);
        Assert.Equal(1, Store.FlushCount - before);
    }

    [Fact]
    public void ASaveThatCanWaitIsWrittenTogetherWithTheNextOtherSave()
    {
        SaveRound(0);
        Worker.QueueSave("key", new TestSaveLine { Round = 3 }, canWait: true);
        // This ordinary save is due after the usual interval and takes the waiting one along. The
        // restart below shows that both did not just stay in memory.
        Worker.QueueSave("other", new TestSaveLine());
        _bench.RunFor(SaveIntervalSeconds);
        _bench.RestartProcess();
        Assert.Equal(3, LoadRound());
    }

    [Fact]
    public void LargeDataIsSavedConsistentlyAndHardlyBlocksTheGame()
    {
        const int Rounds = 30;
        var save = new TestSave { Lines = [.. Enumerable.Range(0, 35_000).Select(_ => new TestSaveLine { Trigger = "spawner_10_4" })] };
        // Writes in another thread, as the real game does.
        BackgroundJobs.RunsJobsOnCallingThread = false;

        // In the main thread, the data is only copied. This must take much less time than writing it as JSON.
        var (quickestCopy, quickestWriting) = (TimeSpan.MaxValue, TimeSpan.MaxValue);
        for (var round = 1; round <= Rounds; round++)
        {
            save.Round = round;
            // Changes all lines while the previous round may still be compressed in the other
            // thread. Only a separate copy keeps the stored data consistent.
            save.Lines.ForEach(line => line.Round = round);
            Worker.QueueSave("key", save);
            // Each round takes 0.7 simulated seconds, so the 30 rounds last 21 seconds and include
            // several writes.
            quickestCopy = Measure(quickestCopy, () => _bench.RunFrames(1, secondsEach: 0.7f));
            // The slow comparison and the check of the stored data run in every sixth round, five
            // times in all.
            if (round % 6 != 0)
                continue;
            quickestWriting = Measure(quickestWriting, () => JsonUtils.SerializeWithRetries(save));
            AssertAllPartsOfTheSaveAreFromTheSameRound();
        }
        Assert.True(Worker.SaveAllNow());

        Assert.Equal(Rounds, JsonUtils.LoadSave<TestSave>("key")!.Round);
        // One line takes about 59 characters of JSON, so 35,000 lines make about 2.07 million.
        // This confirms that the measured data was really large.
        Assert.InRange(JsonUtils.Decompress(Store.GetString(CompressedSaveKey)).Length, 2_000_000, 3_000_000);
        // Copying may take at most a fifth of the time of writing JSON. A ratio depends less on
        // the speed of the computer than a fixed limit would.
        Assert.InRange(quickestCopy / quickestWriting, 0, 0.2);

        static void AssertAllPartsOfTheSaveAreFromTheSameRound()
        {
            var stored = JsonUtils.LoadSave<TestSave>("key")!;
            // The stored save may be from an earlier round than the current one, but its lines
            // must all match its own Round.
            Assert.True(stored.Lines.TrueForAll(line => line.Round == stored.Round));
        }

        static TimeSpan Measure(TimeSpan quickest, Action work)
        {
            var watch = Stopwatch.StartNew();
            work();
            // Keeps the shortest time, since other work on the computer can only make a run
            // longer.
            return watch.Elapsed < quickest ? watch.Elapsed : quickest;
        }
    }

    private static int ReadRoundFromDisk(string key)
    {
        // Reads the file itself and bypasses the store's memory, so it sees what would be left
        // after a crash. The file is a JSON dictionary of texts, and the save in it is compressed
        // once more.
        var store = JsonUtils.Deserialize<Dictionary<string, string>>(DataFiles.ReadText(Store.FileName))!;
        return JsonUtils.Deserialize<TestSaveLine>(JsonUtils.Decompress(store["enc_" + key]))!.Round;
    }

    /// <summary>
    /// Returns null if no copy of the save can be loaded. It reads through the store, so values
    /// that are not yet flushed count too.
    /// </summary>
    private static int? LoadRound() => JsonUtils.LoadSave<TestSaveLine>("key")?.Round;

    private void SaveRound(int round)
    {
        Worker.QueueSave("key", new TestSaveLine { Round = round });
        // Waits longer than the write interval, so the save is on the disk when the method
        // returns, unless the write fails or the key is locked.
        _bench.RunFor(SaveIntervalSeconds);
    }
}
