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
            Log.Warning($"No packs can be had now: {failure.Message}");
            return false;
        }
    }

    /// <summary>Bytes that would still have to be fetched for the newest version of these labels.</summary>
    public static long GetMissingBytes(params IEnumerable<string> labels) => FindMissingFiles(labels).Sum(file => file.Size);

    /// <summary>Whether nothing is to be waited for: some version is whole here or ships, or the host has none that could be read.</summary>
    public static bool IsAvailable(string label)
    {
        if (_index.Served.ContainsKey(label))
            return true;
        if (!_index.Offered.TryGetValue(label, out var files))
            return true;
        if (files.Exists(UnreadableFiles.Contains))
            return true;
        return files.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path)));
    }

    /// <summary>Fetches what is missing; answers whether all of it is here.</summary>
    /// <param name="labels">Those that are whole in the end are mounted, whatever becomes of the others.</param>
    /// <param name="progress">Hears the share of the bytes that has come.</param>
    public static async Task<bool> Download(IReadOnlyCollection<string> labels, Action<float>? progress = null)
    {
        await Async.WaitUntil(() => !_isDownloading);
        _isDownloading = true;
        _isDiskFull = false;
        try
        {
            var downloadedFiles = new List<PackFile>();
            var remainingFiles = new Queue<PackFile>(FindMissingFiles(labels));
            var totalBytes = remainingFiles.Sum(file => file.Size);
            var downloadedBytes = 0L;
            var hasFailed = false;
            await Task.WhenAll(Enumerable.Range(0, ParallelDownloads).Select(_ => DownloadRemainingFiles()));
            // The last free space on the disk is left to the player's save.
            if (_isDiskFull)
                downloadedFiles.ForEach(file => DeleteFile(GetStoredName(file)));
            ActivateCompleteLabels(labels);
            return GetMissingBytes(labels) == 0;

            async Task DownloadRemainingFiles()
            {
                while (!hasFailed && remainingFiles.Count > 0)
                {
                    var file = remainingFiles.Dequeue();
                    var isDownloaded = await DownloadFile(file);
                    if (!isDownloaded)
                    {
                        hasFailed = true;
                        return;
                    }
                    downloadedFiles.Add(file);
                    downloadedBytes += file.Size;
                    progress?.Invoke((float)downloadedBytes / totalBytes);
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
        var timeoutSeconds = FileTimeoutSeconds + file.Size / MinBytesPerSecond;
        var answer = await Http.Send(new HttpRequest($"{_host}/{file.Hash}") { TimeoutSeconds = timeoutSeconds });
        var error = answer.Error ?? $"status {answer.Status}";
        if (answer.IsSuccess)
            error = await BackgroundJobs.Run(() => SaveFile(file, answer.Bytes));
        if (error is not null)
            Log.Warning($"{file.Path} does not come: {error}");
        return error is null;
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
            var refusedFile = files.Find(file => !CanContain(file.Path) || file.Size == 0);
            if (refusedFile is null)
                continue;
            var reason = refusedFile.Size == 0 ? "is empty" : "must not come in a pack";
            Log.Warning($"The pack {label} is refused: {refusedFile.Path} {reason}");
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
        var newLabels = new List<string>();
        foreach (var label in labels.Where(HasNewCompleteFiles))
        {
            var isReadable = ValidateFiles(label, _index.Offered[label]);
            if (isReadable)
                newLabels.Add(label);
        }
        if (newLabels.Count == 0)
            return;

        var previouslyServed = _index.Served;
        _index.Served = new(previouslyServed);
        foreach (var label in newLabels)
            _index.Served[label] = _index.Offered[label];
        var isSaved = SaveIndex();
        if (!isSaved)
        {
            _index.Served = previouslyServed;
            return;
        }

        foreach (var label in newLabels)
            if (!AreActiveFilesFrozen || !ChangesActiveFiles(label))
                _activeFilesByLabel[label] = _index.Served[label];
        UpdateActivePaths();
    }

    private static bool HasNewCompleteFiles(string label)
    {
        if (!_index.Offered.TryGetValue(label, out var files))
            return false;
        var servedFiles = _index.Served.GetValueOrDefault(label) ?? [];
        return !files.SequenceEqual(servedFiles) && files.TrueForAll(IsPresent);
    }

    private static bool ChangesActiveFiles(string label)
    {
        var activeFiles = _activeFilesByLabel.GetValueOrDefault(label) ?? [];
        var newFiles = _index.Served[label];
        if (activeFiles.Except(newFiles).Any())
            return true;
        return newFiles.Except(activeFiles).Any(file => !IsBuiltIn(file) && ReplacesOtherFile(file));
    }

    private static bool ReplacesOtherFile(PackFile file)
    {
        var activePath = FindPath(file.Path);
        if (activePath is null)
            return File.Exists(GetBuiltInPath(file.Path));
        return activePath != DataFiles.GetPath(GetStoredName(file));
    }
}
