Pod::Spec.new do |s|
  s.name = 'NoRedirects'
  s.version = '1.0.0'
  s.summary = 'Tells the app where a server leads, in place of going there'
  s.author = 'Orvik'
  s.homepage = 'https://orvik.example'
  s.license = 'UNLICENSED'
  s.source = { git: '' }
  s.platform = :ios, '16.4'
  s.swift_version = '5.9'
  s.static_framework = true
  s.source_files = '*.swift'
  s.dependency 'ExpoModulesCore'
end
