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
        public (string Name, TestSaveLine? Line) Pair;

        [JsonIgnore]
        public TestSave? Owner;

        [JsonProperty]
        private readonly TestSaveLine _marked = new();

        public TestSaveLine Favourite { get; set; } = new();

        public TestSaveLine GetMarkedLine() => _marked;
    }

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

        public DataThatCanFailToSave? Self;

        [JsonIgnore]
        public bool IsBroken;

        public int Value => IsBroken ? throw new InvalidOperationException("broken") : Round;
    }

    private readonly HeadlessEngine _bench = new();

    public SavePipelineTests()
    {
        new Node().AddComponent<SaveWorker>();
    }

    private static SaveWorker Worker => SaveWorker.Instance!;

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ASnapshotDoesNotChangeWithItsOriginal()
    {
        var ledger = new TestSave
        {
            Lines = [new()],
            Groups = { ["a"] = [1] },
            Pair = ("p", new()),
        };
        ledger.Owner = ledger;
        var json = JsonUtils.SerializeWithRetries(ledger);

        var snapshot = SaveSnapshot.Create(ledger);
        ledger.Lines[0].Round = ledger.Pair.Line!.Round = ledger.Favourite.Round = ledger.GetMarkedLine().Round = ledger.Groups["a"][0] = 9;
        ledger.Lines.Add(new());

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    /// <summary>Lines 0 and 2 are missing, and line 1 has the highest integer, which means "unlimited".</summary>
    private const string DamagedTestSaveJson = """
        {
          "Round": 1000000000,
          "Lines": [
            null,
            { "Round": 2147483647, "Cell": { "x": 2000000000, "y": 4 }, "Trigger": null },
            null,
            { "Round": -1000000000 }
          ],
          "Groups": { "a": null, "b": [7] },
          "Pair": { "Item1": "p", "Item2": { "Round": -5 } },
          "_marked": { "Round": 999999999 },
          "Favourite": null
        }
        """;
    private const int UnlimitedValue = int.MaxValue;

    [Fact]
    public void MissingAndImplausibleValuesOfASaveAreRepaired()
    {
        var ledger = JsonUtils.Deserialize<TestSave>(DamagedTestSaveJson)!;
        var filler = new MissingValueFiller();
        filler.FillPart(ledger);

        // A count of a billion or more is implausible, unless it means "unlimited".
        Assert.Equal(0, ledger.Round);
        Assert.Equal([UnlimitedValue, 0], ledger.Lines.Select(line => line.Round));
        Assert.Equal(new(0, 4), ledger.Lines[0].Cell);
        Assert.Equal(999_999_999, ledger.GetMarkedLine().Round);
        Assert.Equal(-5, ledger.Pair.Line!.Round);

        Assert.Equal("b", Assert.Single(ledger.Groups).Key);
        Assert.Equal(0, ledger.Favourite.Round);
        // This member can be null.
        Assert.Null(ledger.Lines[0].Trigger);

        Assert.Equal(
            ".Favourite .Groups.a .Lines[0] .Lines[1].Cell.x .Lines[2] .Lines[3].Round .Round",
            string.Join(' ', filler.ChangedPaths.Order(StringComparer.Ordinal))
        );
    }

    [Fact]
    public void EmptyEntriesAreFilledInListsWhoseOrderMatters()
    {
        var ledger = JsonUtils.Deserialize<TestSave>(DamagedTestSaveJson)!;
        new MissingValueFiller(isFoundByIndex: type => type == typeof(TestSaveLine)).FillPart(ledger);
        Assert.Equal([0, UnlimitedValue, 0, 0], ledger.Lines.Select(line => line.Round));
    }

    [Fact]
    public void ATextThatLooksLikeADateIsSavedUnchanged()
    {
        const string Json = """{"Force":{"Day":"2026-03-04T10:00:00+02:00"}}""";
        var rule = JsonUtils.Deserialize<ConfigSdk.FeatureRule>(Json)!;
        Assert.Contains("\"2026-03-04T10:00:00+02:00\"", JsonUtils.SerializeWithRetries(rule));
    }

    [Fact]
    public void OnlyTheFirstSaveIsAlsoStoredUncompressed()
    {
        SaveRound(1);
        SaveRound(2);

        Assert.Equal("""{"Round":1,"Cell":{"x":0,"y":0},"Trigger":null}""", Store.GetString("key"));
        Assert.Equal(2, LoadRound());
    }

    [Fact]
    public void ADamagedSaveIsReplacedByTheNewestUndamagedCopy()
    {
        SaveRound(1);
        SaveRound(2);
        Store.SetString("enc_key", "not base64!");
        Store.Flush();
        Assert.Equal(2, LoadRound());
        Assert.Contains(_bench.LogMessages, line => line.Contains("damaged"));

        Store.SetString("enc_key", "");
        Store.Flush();
        Assert.Equal(1, LoadRound());

        Store.SetString("key", "{\"Round\":");
        Assert.Null(LoadRound());
    }

    [Fact]
    public void TheLastGoodSaveIsStillThereAfterTheNextWrite()
    {
        SaveRound(1);
        SaveRound(2);
        Store.SetString("enc_key", "not base64!");
        Store.Flush();
        Assert.Equal(2, LoadRound());
        Store.SetInt("other", 1);
        Store.Flush();
        Assert.Equal(2, LoadRound());
    }

    [Fact]
    public void SavingContinuesAfterTheClockIsSetBack()
    {
        SaveRound(1);
        _bench.ShiftClock(-3600);
        SaveRound(2);

        _bench.RestartProcess();
        Assert.Equal(2, LoadRound());
    }

    /// <summary>Data that contains itself can't be copied. Broken data can be copied, but the copy can't be written.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void DataThatCannotBeSavedKeepsItsLastSaveAndDoesNotStopOtherSaves(bool canBeCopied)
    {
        var data = new DataThatCanFailToSave();
        for (data.Round = 1; data.Round < 3; data.Round++)
            Assert.True(TrySave(data));

        (data.IsBroken, data.Self) = (canBeCopied, canBeCopied ? null : data);
        Worker.QueueSave("other", new TestSaveLine { Round = 7 });
        Assert.False(TrySave(data));
        // A save that has failed in the background does not count as successful later.
        Worker.QueueSave("key", data);
        _bench.RunFor(SaveIntervalSeconds);
        Assert.False(TrySave(data));
        Assert.Equal(2, ReadRoundFromDisk("key"));
        Assert.Equal(7, ReadRoundFromDisk("other"));

        (data.IsBroken, data.Self) = (false, null);
        Assert.True(TrySave(data));
        Assert.Equal(3, ReadRoundFromDisk("key"));
        Assert.Equal(7, ReadRoundFromDisk("other"));

        static bool TrySave(DataThatCanFailToSave data)
        {
            Worker.QueueSave("key", data);
            return Worker.SaveAllNow();
        }
    }

    [Fact]
    public void ASaveFromTheServerIsNotOverwrittenByQueuedSaves()
    {
        SaveRound(1);
        Worker.QueueSave("key", new TestSaveLine { Round = 2 });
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
        _bench.RestartProcess();
        Assert.Equal(0, Store.GetInt("number"));
        Assert.Equal(0, Store.GetFloat("share"));
        Assert.Equal("", Store.GetString("word"));
    }

    [Fact]
    public void ValuesOfDataSaveWrapperAreWrittenAtOnceAndSurviveACrash()
    {
        DataSaveWrapper.SaveInt("number", 5);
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
        SaveRound(2);
        obstacle.Delete();
        _bench.RunFor(SaveIntervalSeconds);

        _bench.RestartProcess();
        Assert.Equal(2, LoadRound());
    }

    /// <summary>
    /// The test saves 600 times in 30 seconds. A crash at any time would lose no more than three seconds, which are 60 saves.
    /// </summary>
    [Fact]
    public void ManySavesAreWrittenToTheDiskOnlyEveryThreeSeconds()
    {
        SaveRound(0);
        var before = Store.FlushCount;
        for (var round = 1; round <= 600; round++)
        {
            Worker.QueueSave("key", new TestSaveLine { Round = round });
            _bench.RunFrames(3);
            Assert.InRange(ReadRoundFromDisk("key"), round - 63, round);
        }
        Assert.InRange(Store.FlushCount - before, 9, 11);
    }

    [Fact]
    public void ASaveThatCanWaitIsWrittenAfterAMinute()
    {
        SaveRound(0);
        var before = Store.FlushCount;
        Worker.QueueSave("key", new TestSaveLine { Round = 1 }, canWait: true);
        _bench.RunFor(55);
        Assert.Equal(0, Store.FlushCount - before);

        Worker.QueueSave("key", new TestSaveLine { Round = 2 }, canWait: true);
        _bench.RunFor(10);
        Assert.Equal(1, Store.FlushCount - before);
    }

    [Fact]
    public void ASaveThatCanWaitIsWrittenTogetherWithTheNextOtherSave()
    {
        SaveRound(0);
        Worker.QueueSave("key", new TestSaveLine { Round = 3 }, canWait: true);
        Worker.QueueSave("other", new TestSaveLine());
        _bench.RunFor(SaveIntervalSeconds);
        _bench.RestartProcess();
        Assert.Equal(3, LoadRound());
    }

    [Fact]
    public void LargeDataIsSavedConsistentlyAndHardlyBlocksTheGame()
    {
        var ledger = new TestSave { Lines = [.. Enumerable.Range(0, 35_000).Select(_ => new TestSaveLine { Trigger = "spawner_10_4" })] };
        // Writes in another thread, as the real game does.
        BackgroundJobs.RunsJobsOnCallingThread = false;

        var (quickestCopy, quickestWriting) = (TimeSpan.MaxValue, TimeSpan.MaxValue);
        for (var round = 1; round <= 30; round++)
        {
            ledger.Round = round;
            ledger.Lines.ForEach(line => line.Round = round);
            Worker.QueueSave("key", ledger);
            quickestCopy = Measure(quickestCopy, () => _bench.RunFrames(1, secondsEach: 0.7f));
            if (round % 6 != 0)
                continue;
            quickestWriting = Measure(quickestWriting, () => JsonUtils.SerializeWithRetries(ledger));
            // Even if the data changed while it was written, all parts of the save are from the same round.
            var stored = JsonUtils.LoadSave<TestSave>("key")!;
            Assert.True(stored.Lines.TrueForAll(line => line.Round == stored.Round));
        }
        Assert.True(Worker.SaveAllNow());

        Assert.Equal(30, JsonUtils.LoadSave<TestSave>("key")!.Round);
        Assert.InRange(JsonUtils.Decompress(Store.GetString("enc_key")).Length, 2_000_000, 3_000_000);
        Assert.InRange(quickestCopy / quickestWriting, 0, 0.2);

        static TimeSpan Measure(TimeSpan quickest, Action work)
        {
            var watch = Stopwatch.StartNew();
            work();
            return watch.Elapsed < quickest ? watch.Elapsed : quickest;
        }
    }

    private static int ReadRoundFromDisk(string key)
    {
        var store = JsonUtils.Deserialize<Dictionary<string, string>>(DataFiles.ReadText(Store.FileName))!;
        return JsonUtils.Deserialize<TestSaveLine>(JsonUtils.Decompress(store["enc_" + key]))!.Round;
    }

    private static int? LoadRound() => JsonUtils.LoadSave<TestSaveLine>("key")?.Round;

    private void SaveRound(int round)
    {
        Worker.QueueSave("key", new TestSaveLine { Round = round });
        _bench.RunFor(SaveIntervalSeconds);
    }
}
