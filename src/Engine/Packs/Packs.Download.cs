using Newtonsoft.Json;

namespace Engine;

// From the host to the shelf. Whatever fails on the way leaves things as they were.
public static partial class Packs
{
    private const int ParallelDownloads = 4;
    private const float CatalogTimeoutSeconds = 5,
        FileTimeoutSeconds = 10,
        MinBytesPerSecond = 20_000;

    private static bool _isDownloading,
        _isDiskFull;

    /// <summary>Asks the host what it offers, and answers whether it could be reached: one question for both.</summary>
    public static async Task<bool> UpdateCatalog()
    {
        if (!HasHost || !Device.IsOnline)
            return false;
        var answer = await Http.Send(new HttpRequest($"{_host}/catalog.json") { TimeoutSeconds = CatalogTimeoutSeconds });
        try
        {
            if (!answer.IsSuccess)
                throw new IOException(answer.Error);
            SetCatalog(PackFile.ReadCatalog(answer.Text));
            return true;
        }
        catch (Exception failure) when (failure is IOException or JsonException)
        {
            Log.Warning($"Packs cannot be downloaded now: {failure.Message}");
            return false;
        }
    }

    /// <summary>Bytes that would still have to be fetched for the newest version of these labels.</summary>
    public static long GetMissingBytes(params IEnumerable<string> labels) => FindMissingFiles(labels).Sum(file => file.Size);

    /// <summary>Whether nothing is to be waited for: some version is whole here or ships, or the host has none that could be read.</summary>
    public static bool IsAvailable(string label) =>
        _index.Served.ContainsKey(label)
        || !_index.Offered.TryGetValue(label, out var files)
        || files.Exists(UnreadableFiles.Contains)
        || files.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path)));

    /// <summary>Fetches what is missing; answers whether all of it is here.</summary>
    /// <param name="labels">Those that are whole in the end are mounted, whatever becomes of the others.</param>
    /// <param name="progress">Hears the share of the bytes that has come.</param>
    public static async Task<bool> Download(IReadOnlyCollection<string> labels, Action<float>? progress = null)
    {
        await Async.WaitUntil(() => !_isDownloading);
        (_isDownloading, _isDiskFull) = (true, false);
        try
        {
            var came = new List<PackFile>();
            var open = new Queue<PackFile>(FindMissingFiles(labels));
            var (all, fetched, goesOn) = (open.Sum(file => file.Size), 0L, true);
            await Task.WhenAll(Enumerable.Range(0, ParallelDownloads).Select(_ => FetchOpen()));
            // The last room belongs to the player's progress.
            if (_isDiskFull)
                came.ForEach(file => DeleteFile(GetStoredName(file)));
            ActivateCompleteLabels(labels);
            return GetMissingBytes(labels) == 0;

            async Task FetchOpen()
            {
                while (goesOn && open.TryDequeue(out var file))
                {
                    if (!await DownloadFile(file))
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
            _isDownloading = false;
        }
    }

    private static IEnumerable<PackFile> FindMissingFiles(IEnumerable<string> labels) =>
        labels
            .SelectMany(label => _index.Offered.GetValueOrDefault(label) ?? [])
            .DistinctBy(file => file.Hash)
            .Where(file => !IsPresent(file));

    private static async Task<bool> DownloadFile(PackFile file)
    {
        var answer = await Http.Send(
            new HttpRequest($"{_host}/{file.Hash}") { TimeoutSeconds = FileTimeoutSeconds + file.Size / MinBytesPerSecond }
        );
        var fault = answer.IsSuccess
            ? await BackgroundJobs.Run(() => SaveFile(file, answer.Bytes))
            : answer.Error ?? $"status {answer.Status}";
        if (fault is not null)
            Log.Warning($"{file.Path} cannot be downloaded: {fault}");
        return fault is null;
    }

    /// <summary>Answers what is wrong, if anything.</summary>
    private static string? SaveFile(PackFile file, byte[] bytes)
    {
        if (GetHash(bytes) != file.Hash)
            return "it is not what the catalog names";
        try
        {
            DataFiles.WriteBytes(GetStoredName(file), bytes);
            return null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            _isDiskFull = true;
            return failure.Message;
        }
    }

    private static void SetCatalog(Dictionary<string, List<PackFile>> catalog)
    {
        foreach (var (label, files) in catalog.ToList())
        {
            if (files.Find(file => !CanContain(file.Path) || file.Size == 0) is not { } refused)
                continue;
            Log.Warning($"The pack {label} is not used: {refused.Path} {(refused.Size == 0 ? "is empty" : "is not allowed in a pack")}");
            catalog.Remove(label);
        }
        // The first catalog of a new version also says what that still needs of the last one's packs.
        if (_index.Offered.Count == 0)
            _index.Served = _index.Served.Where(label => catalog.ContainsKey(label.Key)).ToDictionary();
        _index.Offered = catalog;
        SaveIndex();
        ActivateCompleteLabels(catalog.Keys);
    }

    /// <summary>Puts whole labels in play, except what would change files that are in play already.</summary>
    private static void ActivateCompleteLabels(IEnumerable<string> labels)
    {
        var whole = labels
            .Where(label =>
                _index.Offered.TryGetValue(label, out var files)
                && !files.SequenceEqual(_index.Served.GetValueOrDefault(label) ?? [])
                && files.TrueForAll(IsPresent)
                && IsReadable(label, files)
            )
            .ToList();
        if (whole.Count == 0)
            return;
        var before = _index.Served;
        _index.Served = new(before);
        whole.ForEach(label => _index.Served[label] = _index.Offered[label]);
        if (!SaveIndex())
        {
            _index.Served = before;
            return;
        }
        foreach (var label in whole.Where(label => !AreActiveFilesFrozen || !ChangesActiveFiles(label)))
            _activeFilesByLabel[label] = _index.Served[label];
        UpdateActivePaths();
    }

    private static bool ChangesActiveFiles(string label)
    {
        var (old, now) = (_activeFilesByLabel.GetValueOrDefault(label) ?? [], _index.Served[label]);
        return old.Except(now).Any() || now.Except(old).Any(file => !IsBuiltIn(file) && IsOther(file));

        static bool IsOther(PackFile file) =>
            FindPath(file.Path) is { } played ? played != DataFiles.GetPath(GetStoredName(file)) : File.Exists(GetBuiltInPath(file.Path));
    }
}
