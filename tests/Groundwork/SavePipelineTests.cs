using System.Diagnostics;

namespace Tests.GroundworkTests;

public sealed class SavePipelineTests : IDisposable
{
    private sealed class Ledger
    {
        public int Round;
        public List<Line> Lines = [];
        public Dictionary<string, List<int>> Groups = [];
        public (string Name, Line? Line) Pair;

        [JsonIgnore]
        public Ledger? Owner;

        [JsonProperty]
        private readonly Line _marked = new();

        public Line Favourite { get; set; } = new();

        public Line Marked() => _marked;
    }

    private sealed class Line
    {
        public int Round;
        public Coordinate Cell = Coordinate.zero;
        public string? Trigger;
    }

    private sealed class Broken
    {
        public int Value => throw new InvalidOperationException("broken");
    }

    private sealed class Storekeeper : BaseSubscriber, IEventReceiver<SaveWorker.ReturnSave>
    {
        public void OnEvent(SaveWorker.ReturnSave e) => JsonUtils.ProcessSaveReturn(e.Exception, e.Tmp, e.TimeToWrite, e.SkipDiskWrite);
    }

    private readonly Bench _bench = new();

    public SavePipelineTests()
    {
        JsonUtils.Initialize();
        new Node().Add<SaveWorker>().Node.Add<Storekeeper>();
    }

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ASnapshotSharesNothingThatIsSaved()
    {
        var ledger = new Ledger
        {
            Lines = [new()],
            Groups = { ["a"] = [1] },
            Pair = ("p", new()),
        };
        ledger.Owner = ledger;
        var json = JsonUtils.ForceSerializeToJson(ledger);

        var snapshot = RecordCopy.Of(ledger);
        ledger.Lines[0].Round = ledger.Pair.Line!.Round = ledger.Favourite.Round = ledger.Marked().Round = ledger.Groups["a"][0] = 9;
        ledger.Lines.Add(new());

        Assert.Equal(json, JsonUtils.ForceSerializeToJson(snapshot));
    }

    [Fact]
    public void HolesOfAStoredRecordAreFilledAsInANewOneAndEmptyEntriesGo()
    {
        const string Spoilt = """
            {"Round":1000000000,"Lines":[null,{"Round":2147483647,"Cell":{"x":2000000000,"y":4},"Trigger":null},null,{"Round":-1000000000}],
            "Groups":{"a":null,"b":[7]},"Pair":{"Item1":"p","Item2":{"Round":-5}},"_marked":{"Round":999999999},"Favourite":null}
            """;
        var ledger = JsonUtils.Deserialize<Ledger>(Spoilt)!;
        var completion = new RecordCompletion();
        completion.Complete(ledger);
        Assert.Equal([int.MaxValue, 0], ledger.Lines.Select(line => line.Round));
        Assert.Equal(
            (0, "b", -5, 999_999_999),
            (ledger.Round, Assert.Single(ledger.Groups).Key, ledger.Pair.Line!.Round, ledger.Marked().Round)
        );
        Assert.Equal((new(0, 4), null, 0), (ledger.Lines[0].Cell, ledger.Lines[0].Trigger, ledger.Favourite.Round));
        Assert.Equal(
            ".Favourite .Groups.a .Lines[0] .Lines[1].Cell.x .Lines[2] .Lines[3].Round .Round",
            string.Join(' ', completion.Changes.Order(StringComparer.Ordinal))
        );

        // What is known by its place keeps it.
        ledger = JsonUtils.Deserialize<Ledger>(Spoilt)!;
        new RecordCompletion(isFoundByPlace: type => type == typeof(Line)).Complete(ledger);
        Assert.Equal([0, int.MaxValue, 0, 0], ledger.Lines.Select(line => line.Round));
    }

    [Fact]
    public void ATextThatLooksLikeADateIsKeptAsItWasWritten()
    {
        const string Json = """{"Force":{"Day":"2026-03-04T10:00:00+02:00"}}""";
        var record = JsonUtils.Deserialize<ConfigSdk.FeatureRule>(Json)!;
        Assert.Contains("\"2026-03-04T10:00:00+02:00\"", JsonUtils.ForceSerializeToJson(record));
    }

    [Fact]
    public void OnlyTheFirstSaveIsKeptPlainAndLoadingPrefersTheCompressedCopy()
    {
        Save(1);
        Save(2);

        Assert.Equal("""{"Round":1,"Cell":{"x":0,"y":0},"Trigger":null}""", Store.GetString("key"));
        Assert.Equal(2, Loaded());
    }

    [Fact]
    public void ADamagedCopyFallsBackToTheLastGoodOneThenToThePlainOneThenToNothing()
    {
        Save(1);
        Save(2);
        Store.SetString("enc_key", "not base64!");
        Store.Flush();
        Assert.Equal(2, Loaded());
        Assert.Contains(_bench.Messages, line => line.Contains("damaged"));

        Store.SetString("enc_key", "");
        Store.Flush();
        Assert.Equal(1, Loaded());

        Store.SetString("key", "{\"Round\":");
        Assert.Null(Loaded());
    }

    [Fact]
    public void TheLastGoodCopyIsNotLostWithTheNextFlush()
    {
        Save(1);
        Save(2);
        Store.SetString("enc_key", "not base64!");
        Store.Flush();
        Assert.Equal(2, Loaded());
        Store.SetInt("other", 1);
        Store.Flush();
        Assert.Equal(2, Loaded());
    }

    [Fact]
    public void SavesGoOnAfterTheClockIsSetBack()
    {
        Save(1);
        _bench.MoveClock(-3600);
        Save(2);

        _bench.Boot();
        Assert.Equal(2, Loaded());
    }

    [Fact]
    public void OneFailingRecordDiscardsItsWholeBatch()
    {
        Save(1);
        JsonUtils.SaveObjectMap(
            new()
            {
                ["key"] = new Line { Round = 2 },
                ["other"] = new Broken(),
            }
        );
        JsonUtils.SaveObject("third", new Line());
        Assert.False(SaveWorker.Instance!.Finish());

        Assert.Equal(1, Loaded());
        Assert.Contains(_bench.Messages, line => line.Contains("Serialize exception while saving"));
    }

    [Fact]
    public void ARecordFromTheServerReplacesBothCopiesAndOutlastsSavesUnderWay()
    {
        Save(1);
        JsonUtils.SaveObject("key", new Line { Round = 2 });
        JsonUtils.SaveStringAndForceLocalPrefsToWrite("key", """{"Round":7}""", lockSave: true);
        Save(3);

        _bench.Boot();
        Assert.Equal(7, Loaded());
    }

    [Fact]
    public void WhatIsToBeWrittenAtOnceOutlastsACrash()
    {
        foreach (var isWritten in new[] { false, true })
        {
            Action[] steps = isWritten
                ?
                [
                    () => DataSaveWrapper.SaveInt("number", 5),
                    () => DataSaveWrapper.SaveFloat("share", 0.5f),
                    () => DataSaveWrapper.SaveString("word", "yes"),
                ]
                : [() => Store.SetInt("number", 5), () => Store.SetFloat("share", 0.5f), () => Store.SetString("word", "yes")];
            foreach (var save in steps)
            {
                save();
                _bench.Boot();
            }
            Assert.Equal(
                isWritten ? (5, 0.5f, "yes") : (0, 0, ""),
                (Store.GetInt("number"), Store.GetFloat("share"), Store.GetString("word"))
            );
        }
    }

    [Fact]
    public void AFailedFlushIsTriedAgain()
    {
        Save(1);
        var obstacle = Directory.CreateDirectory(DataFiles.PathOf(Store.FileName + ".new"));
        Save(2);
        obstacle.Delete();
        _bench.Step(3.2f);

        _bench.Boot();
        Assert.Equal(2, Loaded());
    }

    [Fact]
    public void AStreamOfSavesCostsAFlushEveryThreeSeconds()
    {
        Save(0);
        var before = Store.FlushCount;
        for (var round = 1; round <= 600; round++)
        {
            JsonUtils.SaveObject("key", new Line { Round = round });
            _bench.Frames(3);
        }
        Assert.InRange(Store.FlushCount - before, 9, 11);
    }

    [Fact]
    public void ALargeRecordThatKeepsChangingIsStoredWholeAtAFractionOfTheCostOfWritingIt()
    {
        var ledger = new Ledger { Lines = [.. Enumerable.Range(0, 35_000).Select(_ => new Line { Trigger = "spawner_10_4" })] };
        var batches = new Heard<SaveWorker.ReturnSave>();
        Jobs.Inline = false;

        var (quickestRequest, quickestWriting) = (TimeSpan.MaxValue, TimeSpan.MaxValue);
        for (var round = 1; round <= 30; round++)
        {
            ledger.Round = round;
            ledger.Lines.ForEach(line => line.Round = round);
            quickestRequest = Quicker(quickestRequest, () => JsonUtils.SaveObject("key", ledger));
            if (round % 6 == 0)
                quickestWriting = Quicker(quickestWriting, () => JsonUtils.ForceSerializeToJson(ledger));
            _bench.Frames(3);
        }
        SaveWorker.Instance!.Finish();

        Assert.All(batches.Select(batch => JsonUtils.Deserialize<Ledger>(batch.Tmp["key"].Json)!), stored =>
            Assert.True(stored.Lines.TrueForAll(line => line.Round == stored.Round))
        );
        Assert.Equal(30, JsonUtils.Load<Ledger>("key")!.Round);
        Assert.InRange(batches[^1].Tmp["key"].Json.Length, 2_000_000, 3_000_000);
        Assert.InRange(quickestRequest / quickestWriting, 0, 0.2);

        static TimeSpan Quicker(TimeSpan quickest, Action work)
        {
            var watch = Stopwatch.StartNew();
            work();
            return watch.Elapsed < quickest ? watch.Elapsed : quickest;
        }
    }

    private static int? Loaded() => JsonUtils.Load<Line>("key")?.Round;

    private void Save(int round)
    {
        JsonUtils.SaveObject("key", new Line { Round = round });
        _bench.Step(3.2f);
    }
}
