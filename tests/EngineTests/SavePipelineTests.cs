/*
 * Follows a save from the live objects to the disk and back: copying it, undoing failed changes,
 * repairing loaded values, writing in the background and falling back to older copies. For each
 * test, xUnit creates a new instance with its own HeadlessEngine and QueuedSaveWriter. Tests queue
 * data, let game time pass with RunFor or RunFrames, and often simulate a restart, which discards
 * whatever has not reached the disk. The round number in the data tells which save was loaded.
 */
using System.Diagnostics;

namespace Tests.EngineTests;

/// <summary>
/// The player's data is copied, and the copy is compressed in the background and put into the store, under a key with the prefix "enc_".
/// The store is written to the disk at most every three seconds.
/// </summary>
public sealed class SavePipelineTests : IDisposable
{
    /// <summary>
    /// Must stay above the three seconds between writes to the disk, so that running the game for
    /// this long includes a write.
    /// </summary>
    private const float SaveIntervalSeconds = 3.2f;

    /// <summary>Only <see cref="UnsavedReference"/> is not saved.</summary>
    private sealed class TestSave
    {
        public int Round;
        public List<TestSaveLine> Lines = [];
        public Dictionary<string, List<int>> Groups = [];
        /// <summary>
        /// The tuple is a struct, but its line is an object, so copying only the tuple would leave
        /// the line shared between the save and its copy.
        /// </summary>
        public (string Name, TestSaveLine? Line) Pair;

        /// <summary>
        /// Tests let this refer to the save itself, which would be an endless loop if it were
        /// written as JSON.
        /// </summary>
        [JsonIgnore]
        public TestSave? UnsavedReference;

        /// <summary>
        /// The attribute is needed because Json.NET skips private fields by default. Code that
        /// copies, restores or repairs a save must reach this field without a public member.
        /// </summary>
        [JsonProperty]
        private readonly TestSaveLine _privateLine = new();

        public TestSaveLine Favorite { get; set; } = new();

        public TestSaveLine GetLineInPrivateField() => _privateLine;
    }

    /// <summary>
    /// Serves both as a part of TestSave and, in the tests that only need a number, as a whole
    /// save.
    /// </summary>
    private sealed class TestSaveLine
    {
        public int Round;
        public Position Cell = new();
        /// <summary>
        /// Nullable, so null is a valid value here and is not repaired, unlike a null in
        /// TestSave.Favorite.
        /// </summary>
        public string? Trigger;
    }

    /// <summary>
    /// As a struct, it is copied when it is read, so a repaired coordinate has to be written back
    /// to the line that holds it. The record gives it the equality by value that the tests compare
    /// with.
    /// </summary>
    private record struct Position(int x, int y);

    /// <summary>Data that cannot be saved while it is broken or contains itself.</summary>
    private sealed class DataThatCanFailToSave
    {
        public int Round;

        public DataThatCanFailToSave? SelfReference;

        /// <summary>
        /// Not written as JSON, so the flag never becomes a part of the save.
        /// </summary>
        [JsonIgnore]
        public bool ThrowsWhenSerialized;

        /// <summary>
        /// Json.NET also writes properties that have only a getter, so this is evaluated during the
        /// serialization, and its exception interrupts the writing.
        /// </summary>
        public int Value => ThrowsWhenSerialized ? throw new InvalidOperationException("broken") : Round;
    }

    /// <summary>
    /// A field initializer runs before the body of the constructor, so the engine already exists
    /// when the constructor creates a node.
    /// </summary>
    private readonly HeadlessEngine _engine = new();

    public SavePipelineTests()
    {
        new Node().AddComponent<QueuedSaveWriter>();
    }

    /// <summary>
    /// Relies on the component that the constructor adds. It is looked up on each use instead of
    /// being kept in a field.
    /// </summary>
    private static QueuedSaveWriter CurrentSaveWriter => QueuedSaveWriter.Instance!;

    public void Dispose() => _engine.Dispose();

    [Fact]
    public void ASnapshotOfASaveDoesNotChangeWhenTheSaveChanges()
    {
        var save = new TestSave
        {
            Lines = [new()],
            Groups = { ["a"] = [1] },
            Pair = ("p", new()),
        };
        // An unsaved member may even refer to the save itself.
        save.UnsavedReference = save;
        // The expected text must be taken before the changes below, since they alter the save
        // itself.
        var json = JsonUtils.SerializeWithRetries(save);

        var snapshot = InMemorySaveCopier.CreateCopy(save);
        // These changes go through the list, the tuple, the property, the private field and the
        // dictionary. If the copy shared any of these objects, a 9 or an additional line would
        // appear in its JSON.
        save.Lines[0].Round = 9;
        save.Lines.Add(new());
        save.Pair.Line!.Round = 9;
        save.Favorite.Round = 9;
        save.GetLineInPrivateField().Round = 9;
        save.Groups["a"][0] = 9;

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    [Fact]
    public void AChangeThatThrowsIsUndoneInTheSameObjects()
    {
        var line = new TestSaveLine { Round = 1 };
        var save = new TestSave
        {
            Lines = [line],
            Groups = { ["a"] = [1], ["b"] = [2] },
            Pair = ("p", new()),
        };
        save.UnsavedReference = save;
        var json = JsonUtils.SerializeWithRetries(save);

        // The exception still reaches the caller after the values have been restored.
        Assert.Throws<InvalidOperationException>(() => SaveChanges.ChangeOrRestore(save, ChangeEverythingAndThrow));

        Assert.Equal(json, JsonUtils.SerializeWithRetries(save));
        // Equal JSON would not reveal that the line was replaced by an equal one. Other code may
        // hold references to it, so the same object must be back in the list.
        Assert.Same(line, save.Lines[0]);

        void ChangeEverythingAndThrow()
        {
            // The line is changed before it is removed from the list, so restoring only the list
            // would bring it back with the round 9.
            save.Round = line.Round = save.GetLineInPrivateField().Round = 9;
            save.Lines.Clear();
            // The list grows from one entry to 20, so all the added entries must disappear again.
            save.Lines.AddRange(Enumerable.Range(0, 20).Select(round => new TestSaveLine { Round = round }));
            save.Groups["a"][0] = 9;
            save.Groups.Remove("b");
            save.Groups["c"] = [3];
            // The old line is changed before the tuple drops it, so both the line and the tuple
            // need to be restored.
            save.Pair.Line!.Round = 9;
            save.Pair = ("q", null);
            save.Favorite = new() { Round = 9 };
            throw new InvalidOperationException("interrupted");
        }
    }

    [Fact]
    public void StepsAfterAChangeRunOnlyWhenTheOutermostChangeIsComplete()
    {
        var save = new TestSave();
        List<string> completedSteps = [];
        SaveChanges.ChangeOrRestore(save, () =>
        {
            RunAfterChange("before");
            // This inner change completes, but its step still has to wait, because the outer
            // change could yet be undone.
            SaveChanges.ChangeOrRestore(save, () => RunAfterChange("in completed change"));
            // Undoing the inner change discards its waiting step and runs its undo steps at once,
            // the last one first. The outer change continues, because the exception is caught
            // here.
            Assert.Throws<InvalidOperationException>(() => SaveChanges.ChangeOrRestore(save, () =>
                {
                    RunAfterChange("in undone change");
                    SaveChanges.RunIfUndone(() => completedSteps.Add("undone first"));
                    SaveChanges.RunIfUndone(() => completedSteps.Add("undone last"));
                    throw new InvalidOperationException("interrupted");
                }));
            RunAfterChange("after");
            // Never runs, because the outer change completes.
            SaveChanges.RunIfUndone(() => completedSteps.Add("not undone"));
            // Only the two undo steps have run so far. "before" and "in completed change" are
            // still waiting for the end of the outer change.
            Assert.Equal(["undone last", "undone first"], completedSteps);
        });
        // Skips the two undo steps. The others have kept the order in which they were registered.
        Assert.Equal(["before", "in completed change", "after"], completedSteps[2..]);

        // Outside of a change there is nothing to wait for, so the step runs immediately.
        RunAfterChange("without change");
        Assert.Equal("without change", completedSteps[^1]);

        void RunAfterChange(string step) => SaveChanges.RunWhenComplete(() => completedSteps.Add(step));
    }

    /// <summary>
    /// The paths are sorted by their characters, so the tests do not depend on the order in which
    /// the members are visited.
    /// </summary>
    private static (TestSave Save, IEnumerable<string> ChangedPaths) ReadAndRepairSave(string json)
    {
        var save = JsonUtils.Deserialize<TestSave>(json)!;
        var filler = new MissingValueFiller();
        filler.FillMissingValuesOfObject(save);
        return (save, filler.PathsOfRepairedValues.Order(StringComparer.Ordinal));
    }

    /// <summary>
    /// 1,000,000,000 is already too high, while the next test keeps 999,999,999. In the cell, only
    /// x is reset, and y keeps its 4.
    /// </summary>
    [Fact]
    public void ImplausiblyHighAndLowNumbersOfASaveBecomeZero()
    {
        var (save, changedPaths) = ReadAndRepairSave(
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
        const int NegativeNumber = -5,
            HighestPlausibleNumber = 999_999_999;
        // In JSON, a tuple has the parts Item1 and Item2.
        var (save, changedPaths) = ReadAndRepairSave(
            $$"""
            {
              "Pair": { "Item1": "name", "Item2": { "Round": {{NegativeNumber}} } },
              "_privateLine": { "Round": {{HighestPlausibleNumber}} }
            }
            """
        );
        Assert.Equal(NegativeNumber, save.Pair.Line!.Round);
        Assert.Equal(HighestPlausibleNumber, save.GetLineInPrivateField().Round);
        Assert.Empty(changedPaths);
    }

    /// <summary>
    /// This number is even higher than the 2,000,000,000 that becomes 0 in another test, so the
    /// repair has to make an exception for it.
    /// </summary>
    [Fact]
    public void TheHighestIntegerMeansUnlimitedAndIsNotChanged()
    {
        var (save, changedPaths) = ReadAndRepairSave($$"""{ "Lines": [{ "Round": {{int.MaxValue}} }] }""");
        Assert.Equal(int.MaxValue, save.Lines[0].Round);
        Assert.Empty(changedPaths);
    }

    [Fact]
    public void EmptyEntriesOfASaveAreRemovedFromListsAndDictionaries()
    {
        var (save, changedPaths) = ReadAndRepairSave(
            """{ "Lines": [null, { "Round": 1 }, null, { "Round": 2 }], "Groups": { "a": null, "b": [7] } }"""
        );
        Assert.Equal([1, 2], save.Lines.Select(line => line.Round));
        Assert.Equal("b", Assert.Single(save.Groups).Key);
        // The second null is reported at index 2, although it would be at index 1 once the first
        // one is removed.
        Assert.Equal([".Groups.a", ".Lines[0]", ".Lines[2]"], changedPaths);
    }

    [Fact]
    public void TheReportedPathOfARepairedListEntryHasItsOriginalIndex()
    {
        // After the null is removed, the line with the implausible round is the first entry, but
        // its path still has the index 1 from the JSON.
        var (_, changedPaths) = ReadAndRepairSave("""{ "Lines": [null, { "Round": 1000000000 }] }""");
        Assert.Equal([".Lines[0]", ".Lines[1].Round"], changedPaths);
    }

    [Fact]
    public void AMissingMemberOfASaveGetsADefaultValueUnlessItIsNullable()
    {
        // Members that the JSON does not mention, such as Groups, keep the values of their
        // initializers and are not reported.
        var (save, changedPaths) = ReadAndRepairSave("""{ "Favorite": null, "Lines": [{ "Trigger": null }] }""");
        Assert.Equal(0, save.Favorite.Round);
        Assert.Null(save.Lines[0].Trigger);
        Assert.Equal([".Favorite"], changedPaths);
    }

    /// <summary>Removing empty entries from these lists would change the indexes of later entries.</summary>
    [Fact]
    public void EmptyEntriesGetDefaultValuesInListsWhoseEntriesAreFoundByTheirIndex()
    {
        var save = JsonUtils.Deserialize<TestSave>("""{ "Lines": [null, { "Round": 1 }, null, { "Round": 2 }] }""")!;
        // The function receives the type of a list's entries. Here the two nulls become lines with
        // the round 0, so the rounds 1 and 2 stay at the indexes 1 and 3.
        new MissingValueFiller(isFoundByIndex: entryType => entryType == typeof(TestSaveLine)).FillMissingValuesOfObject(save);
        Assert.Equal([0, 1, 0, 2], save.Lines.Select(line => line.Round));
    }

    /// <summary>By default, the JSON library converts such texts to dates.</summary>
    [Fact]
    public void ATextThatLooksLikeADateIsSavedUnchanged()
    {
        // A conversion to a date could change the offset +02:00 to that of the computer's time
        // zone, so the exact text is compared.
        const string Json = """{"Force":{"Day":"2026-03-04T10:00:00+02:00"}}""";
        var rule = JsonUtils.Deserialize<ConfigSdk.RemoteConfigRule>(Json)!;
        Assert.Contains("\"2026-03-04T10:00:00+02:00\"", JsonUtils.SerializeWithRetries(rule));
    }

    /// <summary>The uncompressed save is only loaded if all compressed copies are damaged.</summary>
    [Fact]
    public void OnlyTheFirstSaveIsAlsoStoredUncompressed()
    {
        WriteNumberToTestSave(1);
        WriteNumberToTestSave(2);

        Assert.Equal("""{"Round":1,"Cell":{"x":0,"y":0},"Trigger":null}""", KeyValueStore.GetString(UncompressedSaveKey));
        // The compressed save is preferred. Reading the uncompressed one would give 1.
        Assert.Equal(2, ReadNumberFromTestSave());
    }

    /// <summary>
    /// The compressed key must be the other key with the prefix "enc_", because the tests damage
    /// the stored values directly under these names.
    /// </summary>
    private const string CompressedSaveKey = "enc_key",
        UncompressedSaveKey = "key";

    [Fact]
    public void ADamagedSaveIsReplacedByItsLatestUndamagedCopy()
    {
        WriteNumberToTestSave(1);
        WriteNumberToTestSave(2);
        DamageLatestSaveCopy();
        // The previous version of the store's file still contains the second save.
        Assert.Equal(2, ReadNumberFromTestSave());
        // The loaded number is right despite the damage, so only the log shows that a copy was
        // rejected.
        Assert.Contains(_engine.LogMessages, line => line.Contains("damaged"));
    }

    [Fact]
    public void IfBothCompressedCopiesOfASaveAreDamagedTheUncompressedFirstSaveIsLoaded()
    {
        // The two rounds tell the copies apart: 2 exists only in compressed copies, and 1 is the
        // uncompressed first save.
        WriteNumberToTestSave(1);
        WriteNumberToTestSave(2);
        DamageBothCompressedSaveCopies();
        Assert.Equal(1, ReadNumberFromTestSave());
    }

    /// <summary>The store keeps the previous value of a key, so an undamaged copy remains.</summary>
    private static void DamageLatestSaveCopy()
    {
        // An exclamation mark is not a Base64 character, so decoding this text fails.
        KeyValueStore.SetString(CompressedSaveKey, "not base64!");
        KeyValueStore.Flush();
    }

    /// <summary>The store keeps the previous value of a key, so the save must be overwritten twice.</summary>
    private static void DamageBothCompressedSaveCopies()
    {
        DamageLatestSaveCopy();
        KeyValueStore.SetString(CompressedSaveKey, "");
        KeyValueStore.Flush();
    }

    [Fact]
    public void IfAllCopiesOfASaveAreDamagedNothingIsLoaded()
    {
        WriteNumberToTestSave(1);
        WriteNumberToTestSave(2);
        DamageBothCompressedSaveCopies();
        // This JSON breaks off after the name, so the last fallback is unreadable too. Loading
        // must then return null instead of throwing.
        KeyValueStore.SetString(UncompressedSaveKey, "{\"Round\":");
        Assert.Null(ReadNumberFromTestSave());
    }

    [Fact]
    public void TheUndamagedCopyOfADamagedSaveSurvivesTheNextWrite()
    {
        WriteNumberToTestSave(1);
        WriteNumberToTestSave(2);
        DamageLatestSaveCopy();
        Assert.Equal(2, ReadNumberFromTestSave());
        // This pushes out the file that held the undamaged copy. The second read can only give 2
        // if that copy was carried over into a newer file.
        ReplacePreviousStoreFile();
        Assert.Equal(2, ReadNumberFromTestSave());

        // Each write to the disk replaces the previous version of the store's file.
        static void ReplacePreviousStoreFile()
        {
            KeyValueStore.SetInt("other", 1);
            KeyValueStore.Flush();
        }
    }

    /// <summary>After the clock is set back, the last save seems to be in the future.</summary>
    [Fact]
    public void TheGameContinuesToSaveAfterTheClockIsSetBack()
    {
        WriteNumberToTestSave(1);
        const int OneHour = 3600;
        // The time since the last save is now about an hour below zero. Waiting for it to reach
        // three seconds would stop all saving for that hour.
        _engine.ShiftClock(-OneHour);
        WriteNumberToTestSave(2);

        _engine.SimulateProcessRestart();
        Assert.Equal(2, ReadNumberFromTestSave());
    }

    /// <summary>Data that contains itself cannot be copied.</summary>
    [Fact]
    public void IfDataCannotBeCopiedItsPreviousSaveIsKeptAndOtherDataIsSaved() =>
        AssertPreviousSaveIsKeptIfSavingFails(preventSaving: data => data.SelfReference = data);

    /// <summary>Broken data can be copied, but not written as JSON.</summary>
    [Fact]
    public void IfDataCannotBeWrittenItsPreviousSaveIsKeptAndOtherDataIsSaved() =>
        AssertPreviousSaveIsKeptIfSavingFails(preventSaving: data => data.ThrowsWhenSerialized = true);

    /// <summary>
    /// Saves the rounds 1 and 2 successfully, makes the data fail at round 3, and then makes it
    /// valid again. The caller chooses whether the copying or the writing fails.
    /// </summary>
    private void AssertPreviousSaveIsKeptIfSavingFails(Action<DataThatCanFailToSave> preventSaving)
    {
        var data = new DataThatCanFailToSave { Round = 1 };
        Assert.True(TrySave());
        data.Round = 2;
        Assert.True(TrySave());

        data.Round = 3;
        preventSaving(data);
        // Queued together with the failing data, to show that one failure does not hold back the
        // other save. SaveAllNow still returns false.
        CurrentSaveWriter.QueueSave("other", new TestSaveLine { Round = 7 });
        Assert.False(TrySave());
        // A save that has failed in the background does not count as successful later.
        CurrentSaveWriter.QueueSave("key", data);
        // Lets the regular saving try the data and fail, before the next call asks for the result.
        _engine.RunFor(SaveIntervalSeconds);
        Assert.False(TrySave());
        Assert.Equal(2, ReadNumberFromTestSaveOnDisk("key"));
        Assert.Equal(7, ReadNumberFromTestSaveOnDisk("other"));

        (data.ThrowsWhenSerialized, data.SelfReference) = (false, null);
        // The same writer must accept the data again once it is valid, so a failure must not block
        // its key for good.
        Assert.True(TrySave());
        Assert.Equal(3, ReadNumberFromTestSaveOnDisk("key"));
        Assert.Equal(7, ReadNumberFromTestSaveOnDisk("other"));

        bool TrySave()
        {
            CurrentSaveWriter.QueueSave("key", data);
            return CurrentSaveWriter.SaveAllNow();
        }
    }

    [Fact]
    public void ASaveFromTheServerIsNotOverwrittenByQueuedSaves()
    {
        const int RoundFromServer = 7;
        WriteNumberToTestSave(1);
        // Round 2 is still waiting when the server's save arrives, and round 3 is queued
        // afterwards. Neither may replace the 7, not even when SaveAllNow forces a write.
        CurrentSaveWriter.QueueSave("key", new TestSaveLine { Round = 2 });
        StoredSaves.ReplaceSaveOnDisk("key", $$"""{ "Round": {{RoundFromServer}} }""", disablesFurtherSaving: true);
        WriteNumberToTestSave(3);
        CurrentSaveWriter.SaveAllNow();

        _engine.SimulateProcessRestart();
        Assert.Equal(RoundFromServer, ReadNumberFromTestSave());
    }

    /// <summary>
    /// None of the values is flushed, so after the restart each type gives its default value.
    /// </summary>
    [Fact]
    public void ValuesInTheStoreAreLostIfTheGameCrashesBeforeTheNextWrite()
    {
        KeyValueStore.SetInt("number", 5);
        KeyValueStore.SetFloat("share", 0.5f);
        KeyValueStore.SetString("word", "yes");
        _engine.SimulateProcessRestart();
        Assert.Equal(0, KeyValueStore.GetInt("number"));
        Assert.Equal(0, KeyValueStore.GetFloat("share"));
        Assert.Equal("", KeyValueStore.GetString("word"));
    }

    [Fact]
    public void StoreWriterWritesValuesImmediatelySoThatTheySurviveACrash()
    {
        // There is no flush and no waiting before the restart, so the value can only survive if
        // SaveInt has written it to the disk itself.
        KeyValueStoreWriter.SaveInt("number", 5);
        _engine.SimulateProcessRestart();
        Assert.Equal(5, KeyValueStore.GetInt("number"));

        KeyValueStoreWriter.SaveFloat("share", 0.5f);
        _engine.SimulateProcessRestart();
        Assert.Equal(0.5f, KeyValueStore.GetFloat("share"));

        KeyValueStoreWriter.SaveString("word", "yes");
        _engine.SimulateProcessRestart();
        Assert.Equal("yes", KeyValueStore.GetString("word"));
    }

    [Fact]
    public void AFailedWriteOfASaveIsRepeated()
    {
        WriteNumberToTestSave(1);
        // A folder with the name of the temporary file prevents the write.
        var obstacle = Directory.CreateDirectory(PlayerDataFiles.GetPath(KeyValueStore.FileName + ".new"));
        WriteNumberToTestSave(2);
        // Nothing is queued after this, so the writer or the store must repeat the failed write by
        // itself. Round 2 would otherwise be lost in the restart.
        obstacle.Delete();
        _engine.RunFor(SaveIntervalSeconds);

        _engine.SimulateProcessRestart();
        Assert.Equal(2, ReadNumberFromTestSave());
    }

    [Fact]
    public void ManySavesAreWrittenToTheDiskOnlyEveryThreeSeconds()
    {
        // A save is queued every 60 / 20 = 3 frames, 600 in total. In three seconds, 60 saves can
        // pile up, so at round 100 the number on the disk must be between 37 and 100.
        const int FramesPerSecond = 60,
            SavesPerSecond = 20,
            Seconds = 30,
            SavesBetweenWrites = 3 * SavesPerSecond,
            Tolerance = 3;
        // The key must already be in the file, because the loop reads it from the disk after its
        // first save.
        WriteNumberToTestSave(0);
        var before = KeyValueStore.FlushCount;
        for (var round = 1; round <= Seconds * SavesPerSecond; round++)
        {
            CurrentSaveWriter.QueueSave("key", new TestSaveLine { Round = round });
            _engine.RunFrames(FramesPerSecond / SavesPerSecond);
            // A crash loses at most the saves of the last three seconds.
            Assert.InRange(ReadNumberFromTestSaveOnDisk("key"), round - SavesBetweenWrites - Tolerance, round);
        }
        // 30 seconds with a write every three seconds make 10 writes, and one more or less is
        // accepted.
        Assert.InRange(KeyValueStore.FlushCount - before, Seconds / 3 - 1, Seconds / 3 + 1);
    }

    [Fact]
    public void ASaveThatCanWaitIsWrittenAfterAMinute()
    {
        WriteNumberToTestSave(0);
        var before = KeyValueStore.FlushCount;
        CurrentSaveWriter.QueueSave("key", new TestSaveLine { Round = 1 }, canWaitForOtherChanges: true);
        const int AlmostAMinute = 55;
        _engine.RunFor(AlmostAMinute);
        Assert.Equal(0, KeyValueStore.FlushCount - before);

        // Queued after 55 seconds, this save must not restart the wait. The write is expected
        // within the next ten seconds, and it covers both saves.
        CurrentSaveWriter.QueueSave("key", new TestSaveLine { Round = 2 }, canWaitForOtherChanges: true);
        _engine.RunFor(10);
        Assert.Equal(1, KeyValueStore.FlushCount - before);
    }

    [Fact]
    public void ASaveThatCanWaitIsWrittenTogetherWithTheNextUrgentSave()
    {
        WriteNumberToTestSave(0);
        CurrentSaveWriter.QueueSave("key", new TestSaveLine { Round = 3 }, canWaitForOtherChanges: true);
        // This urgent save has a different key, yet its write must include the waiting one, long
        // before the minute is over.
        CurrentSaveWriter.QueueSave("other", new TestSaveLine());
        _engine.RunFor(SaveIntervalSeconds);
        _engine.SimulateProcessRestart();
        Assert.Equal(3, ReadNumberFromTestSave());
    }

    [Fact]
    public void LargeDataIsSavedConsistentlyAndHardlyBlocksTheGame()
    {
        const int Rounds = 30;
        const float LongEnoughToCopyQueuedSaves = 0.7f;
        var save = new TestSave { Lines = [.. Enumerable.Range(0, 35_000).Select(_ => new TestSaveLine { Trigger = "spawner_10_4" })] };
        // With jobs on the calling thread, the measured frames would also include the compression
        // and the writing.
        BackgroundJobs.RunsJobsOnCallingThread = false;

        // The main thread only copies the data, which must take much less time than writing it as JSON.
        var (quickestCopy, quickestWriting) = (TimeSpan.MaxValue, TimeSpan.MaxValue);
        for (var round = 1; round <= Rounds; round++)
        {
            save.Round = round;
            // Every line gets the same round as the save, so a copy that mixes two states can be
            // recognized by differing numbers.
            save.Lines.ForEach(line => line.Round = round);
            CurrentSaveWriter.QueueSave("key", save);
            // The quickest of the 30 runs is kept, because interruptions by other work can only
            // make a run longer.
            quickestCopy = Measure(quickestCopy, () => _engine.RunFrames(1, secondsPerFrame: LongEnoughToCopyQueuedSaves));
            // These checks are slow.
            const int RoundsBetweenChecks = 6;
            if (round % RoundsBetweenChecks == 0)
            {
                quickestWriting = Measure(quickestWriting, () => JsonUtils.SerializeWithRetries(save));
                AssertAllPartsOfTheSaveAreFromTheSameRound();
            }
        }
        Assert.True(CurrentSaveWriter.SaveAllNow());

        Assert.Equal(Rounds, StoredSaves.LoadSave<TestSave>("key")!.Round);
        AssertSaveIsLargeEnoughForTheMeasurement();
        const double MuchLessTime = 0.2;
        // Copying may take at most a fifth of the time for writing JSON. Comparing two times from
        // the same computer avoids a fixed limit in milliseconds.
        Assert.InRange(quickestCopy / quickestWriting, 0, MuchLessTime);

        static void AssertSaveIsLargeEnoughForTheMeasurement()
        {
            // A line takes about 59 characters as JSON, so 35,000 lines make about 2.07 million.
            // With far fewer, the measured times would say little.
            var savedBytes = JsonUtils.Decompress(KeyValueStore.GetString(CompressedSaveKey)).Length;
            Assert.InRange(savedBytes, 2_000_000, 3_000_000);
        }

        static void AssertAllPartsOfTheSaveAreFromTheSameRound()
        {
            var stored = StoredSaves.LoadSave<TestSave>("key")!;
            // The stored save may be from an earlier round than the live one, so its lines are
            // compared with its own round.
            Assert.True(stored.Lines.TrueForAll(line => line.Round == stored.Round));
        }

        static TimeSpan Measure(TimeSpan quickest, Action work)
        {
            var watch = Stopwatch.StartNew();
            work();
            return watch.Elapsed < quickest ? watch.Elapsed : quickest;
        }
    }

    /// <summary>
    /// Reads the store's file directly, so values that are only in memory and the fallback to older
    /// copies cannot hide a missing write.
    /// </summary>
    private static int ReadNumberFromTestSaveOnDisk(string key)
    {
        var store = JsonUtils.Deserialize<Dictionary<string, string>>(PlayerDataFiles.ReadText(KeyValueStore.FileName))!;
        return JsonUtils.Deserialize<TestSaveLine>(JsonUtils.Decompress(store["enc_" + key]))!.Round;
    }

    /// <summary>
    /// Loads as the game does, with the fallback to older copies, and gives null if no copy is
    /// readable.
    /// </summary>
    private static int? ReadNumberFromTestSave() => StoredSaves.LoadSave<TestSaveLine>("key")?.Round;

    /// <summary>
    /// Returns after the time for a write to the disk has passed, so two calls normally leave two
    /// versions of the store's file.
    /// </summary>
    private void WriteNumberToTestSave(int number)
    {
        CurrentSaveWriter.QueueSave("key", new TestSaveLine { Round = number });
        _engine.RunFor(SaveIntervalSeconds);
    }
}
