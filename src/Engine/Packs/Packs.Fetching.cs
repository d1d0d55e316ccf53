using Newtonsoft.Json;

namespace Engine;

// From the host to the shelf. Whatever fails on the way leaves things as they were.
public static partial class Packs
{
    private const int Lines = 4;
    private const float CatalogSeconds = 5,
        FileSeconds = 10,
        SlowestBytesPerSecond = 20_000;

    private static bool _isFetching,
        _isDiskFull;

    /// <summary>Asks the host what it offers, and answers whether it could be reached: one question for both.</summary>
    public static async Task<bool> Refresh()
    {
        if (!HasHost || !Device.IsOnline)
            return false;
        var answer = await Http.Send(new HttpRequest($"{_host}/catalog.json") { TimeoutSeconds = CatalogSeconds });
        try
        {
            if (!answer.IsSuccess)
                throw new IOException(answer.Error);
            Offer(PackFile.ReadCatalog(answer.Text));
            return true;
        }
        catch (Exception failure) when (failure is IOException or JsonException)
        {
            Log.Warning($"No packs can be had now: {failure.Message}");
            return false;
        }
    }

    /// <summary>Bytes that would still have to be fetched for the newest version of these labels.</summary>
    public static long MissingBytes(params IEnumerable<string> labels) => Missing(labels).Sum(file => file.Size);

    /// <summary>Whether nothing is to be waited for: some version is whole here or ships, or the host has none that could be read.</summary>
    public static bool Serves(string label) =>
        _shelf.Served.ContainsKey(label)
        || !_shelf.Offered.TryGetValue(label, out var files)
        || files.Exists(Unreadable.Contains)
        || files.TrueForAll(file => File.Exists(ShippedPathOf(file.Path)));

    /// <summary>Fetches what is missing; answers whether all of it is here.</summary>
    /// <param name="labels">Those that are whole in the end are mounted, whatever becomes of the others.</param>
    /// <param name="progress">Hears the share of the bytes that has come.</param>
    public static async Task<bool> Fetch(IReadOnlyCollection<string> labels, Action<float>? progress = null)
    {
        await Async.Until(() => !_isFetching);
        (_isFetching, _isDiskFull) = (true, false);
        try
        {
            var came = new List<PackFile>();
            var open = new Queue<PackFile>(Missing(labels));
            var (all, fetched, goesOn) = (open.Sum(file => file.Size), 0L, true);
            await Task.WhenAll(Enumerable.Range(0, Lines).Select(_ => FetchOpen()));
            // The last room belongs to the player's progress.
            if (_isDiskFull)
                came.ForEach(file => Delete(NameOf(file)));
            Serve(labels);
            return MissingBytes(labels) == 0;

            async Task FetchOpen()
            {
                while (goesOn && open.TryDequeue(out var file))
                {
                    if (!await FetchFile(file))
                    {
                        goesOn = false;
                        continue;
                    }
                    came.Add(file);
                    progress?.Invoke((float)(fetched += file.Size) / all);
                }
            }
        }
        finally
        {
            _isFetching = false;
        }
    }

    private static IEnumerable<PackFile> Missing(IEnumerable<string> labels) =>
        labels
            .SelectMany(label => _shelf.Offered.GetValueOrDefault(label) ?? [])
            .DistinctBy(file => file.Hash)
            .Where(file => !IsHere(file));

    private static async Task<bool> FetchFile(PackFile file)
    {
        var answer = await Http.Send(
            new HttpRequest($"{_host}/{file.Hash}") { TimeoutSeconds = FileSeconds + file.Size / SlowestBytesPerSecond }
        );
        var fault = answer.IsSuccess ? await BackgroundJobs.Run(() => Store(file, answer.Bytes)) : answer.Error ?? $"status {answer.Status}";
        if (fault is not null)
            Log.Warning($"{file.Path} does not come: {fault}");
        return fault is null;
    }

    /// <summary>Answers what is wrong, if anything.</summary>
    private static string? Store(PackFile file, byte[] bytes)
    {
        if (HashOf(bytes) != file.Hash)
            return "it is not what the catalog names";
        try
        {
            DataFiles.WriteBytes(NameOf(file), bytes);
            return null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            _isDiskFull = true;
            return failure.Message;
        }
    }

    private static void Offer(Dictionary<string, List<PackFile>> catalog)
    {
        foreach (var (label, files) in catalog.ToList())
        {
            if (files.Find(file => !MayBring(file.Path) || file.Size == 0) is not { } refused)
                continue;
            Log.Warning($"The pack {label} is refused: {refused.Path} {(refused.Size == 0 ? "is empty" : "must not come in a pack")}");
            catalog.Remove(label);
        }
        // The first catalog of a new version also says what that still needs of the last one's packs.
        if (_shelf.Offered.Count == 0)
            _shelf.Served = _shelf.Served.Where(label => catalog.ContainsKey(label.Key)).ToDictionary();
        _shelf.Offered = catalog;
        SaveShelf();
        Serve(catalog.Keys);
    }

    /// <summary>Puts whole labels in play, except what would change files that are in play already.</summary>
    private static void Serve(IEnumerable<string> labels)
    {
        var whole = labels
            .Where(label =>
                _shelf.Offered.TryGetValue(label, out var files)
                && !files.SequenceEqual(_shelf.Served.GetValueOrDefault(label) ?? [])
                && files.TrueForAll(IsHere)
                && IsReadable(label, files)
            )
            .ToList();
        if (whole.Count == 0)
            return;
        var before = _shelf.Served;
        _shelf.Served = new(before);
        whole.ForEach(label => _shelf.Served[label] = _shelf.Offered[label]);
        if (!SaveShelf())
        {
            _shelf.Served = before;
            return;
        }
        foreach (var label in whole.Where(label => !AreInPlay || !ChangesPlay(label)))
            _playing[label] = _shelf.Served[label];
        Mount();
    }

    private static bool ChangesPlay(string label)
    {
        var (old, now) = (_playing.GetValueOrDefault(label) ?? [], _shelf.Served[label]);
        return old.Except(now).Any() || now.Except(old).Any(file => !Ships(file) && IsOther(file));

        static bool IsOther(PackFile file) =>
            Find(file.Path) is { } played ? played != DataFiles.PathOf(NameOf(file)) : File.Exists(ShippedPathOf(file.Path));
    }
}
